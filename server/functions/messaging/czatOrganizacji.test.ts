import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import {
  dataPath,
  messagesCollection,
  organizationPath,
  presencePath,
  structuresCollection,
} from '@/core/database/paths'
import type { Push } from '../../providers/contract'
import { startTestServer, type TestPerson, type TestServer } from '../../testing/startTestServer'

const send = vi.fn<Push['send']>(async (tokens) => tokens.filter((token) => token === 'dead'))
const role = 'Manager Zespołu'
let server: TestServer
let director: TestPerson, anna: TestPerson, boss: TestPerson, outsider: TestPerson, solo: TestPerson

beforeAll(async () => {
  server = await startTestServer({ providers: { push: { send } } })
  await server.documents.set([structuresCollection, 's'], { nazwa: 'Północ', biura: ['gdansk'], biuroDyrektora: 'hq' })
  await server.documents.set(organizationPath('gdansk'), { companyName: 'Gdańsk', strukturaId: 's' })
  await server.documents.set(organizationPath('hq'), { name: 'Centrala' })
  director = await server.addPerson('director', {
    name: 'Dorota',
    orgId: 'hq',
    role,
    strukturaId: 's',
    fcmToken: 'hers',
  })
  anna = await server.addPerson('anna', { name: 'Anna', orgId: 'gdansk' })
  boss = await server.addPerson('boss', { name: 'Borys', orgId: 'gdansk', role, fcmToken: 'dead' })
  outsider = await server.addPerson('outsider', { name: 'Olga', orgId: 'inne' })
  solo = await server.addPerson('solo', { orgId: 'individual' })
  await server.addPerson('solo2', { orgId: 'individual' })
})
afterAll(() => server.close())

const ask = (person: TestPerson, akcja: string, fields = {}) =>
  server.call(person, 'czatOrganizacji', { akcja, ...fields })

test('the address book holds the structure, else the office, and for a solo account nobody', async () => {
  expect((await ask(anna, 'ksiazka')).answer).toMatchObject({
    tryb: 'struktura',
    czyDyrektor: false,
    strukturaNazwa: 'Północ',
    osoby: [
      { imie: 'Anna', biuro: 'Gdańsk', mojeBiuro: true },
      { imie: 'Borys' },
      { dyrektor: true, biuro: 'Centrala', mojeBiuro: false },
    ],
  })
  expect((await ask(outsider, 'ksiazka')).answer).toMatchObject({ tryb: 'biuro', osoby: [{ imie: 'Olga' }] })
  expect((await ask(solo, 'ksiazka')).answer).toMatchObject({ tryb: 'biuro', osoby: [] })
})

test('presence is told of the structure, not of strangers', async () => {
  for (const { email } of [director, outsider]) await server.documents.set(presencePath(email), { lastActive: 'T' })
  expect((await ask(anna, 'obecnosc')).answer.obecnosc).toEqual({ [director.email]: 'T' })
  expect((await ask(solo, 'obecnosc')).answer.obecnosc).toEqual({})
})

test('an export alarms the owner and the managers, by mail where no device answers', async () => {
  expect((await ask(anna, 'alarm', { rodzaj: 'eksport', dane: { liczba: '<b>40' } })).status).toBe(200)
  const mails = (await server.outbox()).filter(({ channel }) => channel === 'email')
  expect(mails.map(({ to }) => to).toSorted()).toEqual([boss.email, 'owner@kelvo.example'])
  expect(JSON.stringify(mails)).not.toContain('<b>')
})

test('only the director announces, and only his offices read it', async () => {
  expect((await ask(boss, 'ogloszenie', { tekst: 'Cudze' })).status).toBe(403)
  expect((await ask(director, 'ogloszenie', { tekst: 'Zjazd w piątek' })).status).toBe(200)
  const readBy = async (person: TestPerson) => (await server.documentsOf(person)).list(dataPath(messagesCollection), [])
  expect(await readBy(anna)).toMatchObject([{ text: 'Zjazd w piątek', recipientEmail: 'firma' }])
  expect(await readBy(outsider)).toEqual([])
})
