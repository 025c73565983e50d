import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import type { Lead, LeadFields } from '@/core/records/lead'
import { agentLicencesCollection, organizationPath, userPath } from '@/core/database/paths'
import { warsawToday } from '@/core/time/today'
import { where } from '@/core/database/documents'
import { startTestServer, type TestPerson, type TestServer } from '../../testing/startTestServer'

let server: TestServer
let manager: TestPerson, anna: TestPerson, jan: TestPerson
const sent: string[] = []
const refusal = { zgoda: false, data: '2026-01-05', kto: 'jan', tresc: '' }

beforeAll(async () => {
  const sms = { send: async (to: string, text: string) => String(sent.push(`${to} ${text}`)) }
  server = await startTestServer({ providers: { sms } })
  manager = await server.addPerson('manager', { role: 'Manager Zespołu' })
  anna = await server.addPerson('anna')
  jan = await server.addPerson('jan')
  await server.documents.set(organizationPath('biuro'), { name: 'Biuro' })
})
afterAll(() => server.close())

const post = (key: string, body: object) =>
  fetch(`${server.url}/fn/inboundLead`, {
    method: 'POST',
    headers: { 'content-type': 'application/json', authorization: `Bearer ${key}` },
    body: JSON.stringify(body),
  })

test('fifty leads at once are shared out as chosen; a replaced key and a lead without contact are refused', async () => {
  expect((await server.call(anna, 'kluczApiBiura', { orgId: 'biuro' })).status).toBe(403)
  const first = (await server.call(manager, 'kluczApiBiura', { orgId: 'biuro' })).answer.klucz as string
  const { klucz } = (await server.call(manager, 'kluczApiBiura', { orgId: 'biuro' })).answer as { klucz: string }
  expect(await server.documents.find(organizationPath('biuro'))).toMatchObject({ apiKeyKoniec: klucz.slice(-4) })
  expect((await post(first, { phone: '501234567' })).status).toBe(401)
  expect((await post(klucz, { firstName: 'Ola', notes: 'x' })).status).toBe(400)

  const shares = { tryb: 'wagi', wagi: { [anna.uid]: 3, [jan.uid]: 2 } }
  await server.documents.update(organizationPath('biuro'), { leadDistribution: shares })
  const answers = await Promise.all(
    Array.from({ length: 50 }, (_none, n) => post(klucz, { firstName: 'Ola', lastName: n, phone: `5012345${n + 10}` })),
  )
  expect(new Set(answers.map(({ status }) => status))).toEqual(new Set([200]))
  const given = (person: TestPerson) => server.documents.count(['klienci'], [where('agentUid', '==', person.uid)])
  expect([await given(anna), await given(jan)]).toEqual([30, 20])
})

test('in turn, clients go neither to whoever is away nor to an assistant, unless she was chosen by name', async () => {
  const { klucz } = (await server.call(manager, 'kluczApiBiura', { orgId: 'biuro' })).answer as { klucz: string }
  const ewa = await server.addPerson('ewa')
  const serves = { bossUid: anna.uid, assistantUid: ewa.uid, orgId: 'biuro', status: 'active' }
  await server.documents.set(['delegations', 'ewa'], serves)
  const today = warsawToday()
  const holiday = { od: today, do: today, powod: 'operacja', zastepstwo: 'Ewa (tel. 501 000 000)' }
  const papers = { orgId: 'biuro', agentUid: jan.uid, nieobecnosci: [holiday] }
  await server.documents.set([agentLicencesCollection, jan.uid], papers)
  expect(await server.documents.list(['absences'])).toMatchObject([
    { userUid: jan.uid, to: today, kind: 'Inne', substituteUid: ewa.uid },
  ])

  let phone = 502000000
  async function takers(leadDistribution: object, count: number) {
    await server.documents.update(organizationPath('biuro'), { leadDistribution })
    const before = await server.documents.ids(['klienci'])
    for (let n = 0; n < count; n++) await post(klucz, { firstName: 'Iza', phone: String(phone++) })
    const leads = await server.documents.list<LeadFields>(['klienci'])
    return new Set(leads.filter(({ id }) => !before.includes(id)).map(({ agentUid }) => agentUid))
  }
  expect(await takers({ tryb: 'rotacja' }, 4)).toEqual(new Set([anna.uid, manager.uid]))
  // Anybody can name a colleague as his assistant, and must not get her turns by that.
  await server.documents.set(['klienci', 'ofEwa'], { agentUid: ewa.uid, agentEmail: ewa.email, orgId: 'biuro' })
  expect(await takers({ tryb: 'rotacja' }, 6)).toEqual(new Set([anna.uid, manager.uid, ewa.uid]))
  expect(await takers({ tryb: 'agent', agentUid: ewa.uid }, 1)).toEqual(new Set([ewa.uid]))
  expect(await takers({ tryb: 'agent', agentUid: jan.uid }, 1)).toEqual(new Set([jan.uid]))
  await server.documents.update([agentLicencesCollection, jan.uid], { nieobecnosci: [] })
  expect(await server.documents.list(['absences'])).toEqual([])
})

test('an automatic SMS goes once, by day, to new clients only, from the balance of their agent', async () => {
  const now = new Date()
  const noon = new Date(now.getTime() + 86_400_000)
  noon.setUTCHours(11, 0, 0, 0)
  const switches = {
    autoWelcome: true,
    smsSince: { Welcome: now.toISOString() },
    smsTexts: { Welcome: 'Witaj {imie_nazwisko}' },
  }
  await server.documents.update(userPath(jan.uid), switches)
  const lead = { name: 'Ola Sowa', phone: '501 234 567', agentUid: jan.uid, agentEmail: jan.email, orgId: 'biuro' }
  const documents = await server.documentsOf(jan)
  const add = (fields: object) =>
    documents.add(['klienci'], { ...lead, createdAt: new Date().toISOString(), history: [], ...fields })
  const penniless = await add({})
  await server.jobs.workQueue(noon)
  expect(sent).toEqual([])

  const owner = await server.addPerson('owner')
  expect(
    (await server.call(owner, 'rozliczenia', { akcja: 'doladuj', cel: 'sms', id: jan.uid, kwota: 26 })).status,
  ).toBe(200)
  const greeted = await add({})
  await add({ source: 'Import (Excel)' })
  await add({ phone: '502 234 567', zgodaKontakt: refusal })
  await server.jobs.workQueue(noon)
  await server.jobs.workQueue(noon)
  await vi.waitFor(() => expect(sent).toEqual(['+48501234567 Witaj Ola Sowa']))
  expect(await server.documents.find(['wallets', jan.uid])).toMatchObject({ sms: 13 })
  expect((await server.documents.find<Lead>(['klienci', greeted]))?.history).toMatchObject([
    { content: 'WYSŁANO SMS (automatyczny): Witaj Ola Sowa', user: jan.email },
  ])
  expect((await server.documents.find<Lead>(['klienci', penniless]))?.history).toEqual([])
})
