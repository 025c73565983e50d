import { afterAll, beforeAll, expect, test } from 'vitest'
import { leadPath, userPath } from '@/core/database/paths'
import type { LeadFields } from '@/core/records/lead'
import { book, walletPath } from '../../money/wallets'
import { startTestServer, type TestPerson, type TestServer } from '../../testing/startTestServer'

let server: TestServer
let anna: TestPerson, jan: TestPerson
let isGatewayDown = false
const tried: string[] = []
const sent: string[] = []
const review = 'https://g.page/r/anna/review'
const zgodaKontakt = { zgoda: true, data: '2026-01-05', kto: 'anna', tresc: '' }

beforeAll(async () => {
  const sms = {
    async send(to: string, text: string, { id = '' } = {}) {
      tried.push(`${id} ${text}`)
      if (isGatewayDown) throw new Error('down')
      return String(sent.push(`${to} ${text}`))
    },
  }
  server = await startTestServer({
    providers: { sms, email: { send: async ({ to, html }) => String(sent.push(`${to} ${html}`)) } },
  })
  anna = await server.addPerson('anna')
  jan = await server.addPerson('jan')
})
afterAll(() => server.close())

async function addLead(id: string, fields: LeadFields) {
  const owner = { agentUid: anna.uid, agentEmail: anna.email, orgId: 'biuro', deleted: false }
  await server.documents.set(leadPath(id), { name: 'Ola', zgodaKontakt, ...owner, ...fields })
}
const ask = async (leadId: string, tryb = 'wyslij', person = anna) =>
  (await server.call(person, 'prosbaOOpinie', { leadId, tryb })).answer as Record<string, unknown>
const requestOf = async (id: string) => (await server.documents.find<LeadFields>(leadPath(id)))?.prosbaOpinia

test('a client is asked by SMS while there is money, then by mail, and his opening of the link is counted once', async () => {
  await addLead('ola', { phone: '501 234 567', email: 'ola@poczta.pl' })
  expect(await ask('ola')).toMatchObject({ ok: false, powod: 'brak_linku' })
  await server.documents.update(userPath(anna.uid), { googleReviewUrl: review, name: 'Łucja Żak' })
  await server.documents.transaction((tx) =>
    book(tx, anna.uid, { purse: 'sms', amount: 20, kind: 'doladowanie', details: '', by: '' }),
  )
  expect(await ask('ola', 'wyslij', jan)).toMatchObject({ ok: false })

  isGatewayDown = true
  expect(await ask('ola')).toMatchObject({ ok: false })
  expect(await requestOf('ola')).toBeNull()
  isGatewayDown = false

  expect(await ask('ola')).toMatchObject({ ok: true, kanal: 'sms' })
  // The first may have arrived, though the gateway's answer was lost.
  expect(tried[1]).toBe(tried[0])
  expect(await ask('ola')).toMatchObject({ ok: false, powod: 'juz_wyslano' })
  const code = /\/o\/(\w{8}) /.exec(`${sent[0]} `)?.[1] ?? ''
  const open = () => fetch(`${server.url}/o/${code}`, { redirect: 'manual' })
  const opened = await open()
  expect([opened.status, opened.headers.get('location')]).toEqual([302, review])
  const first = (await requestOf('ola'))?.klik
  expect(first).toBeTruthy()
  await open()
  expect((await requestOf('ola'))?.klik).toBe(first)

  // 7 grosze are left.
  await addLead('ela', { phone: '502 234 567', email: 'ela@poczta.pl' })
  expect(await ask('ela')).toMatchObject({ ok: true, kanal: 'email' })
  expect(sent[0]).toMatch(/Dziekuje za zaufanie!.* Lucja Zak$/)
  expect(sent[1]).toMatch(/^ela@poczta.pl .*Dziękuję za zaufanie!.*<a href="[^"]+\/o\/\w{8}">.* Łucja Żak</)

  const old = await fetch(`${server.url}/o/00000000`)
  expect([old.status, await old.text()]).toEqual([404, expect.stringContaining('<h1>Ten link wygasł.</h1>')])
})

test('an SMS goes to a mobile phone, and whoever has a landline gets a mail', async () => {
  await server.documents.transaction((tx) =>
    book(tx, anna.uid, { purse: 'sms', amount: 10, kind: 'doladowanie', details: '', by: '' }),
  )
  await addLead('stacjonarny', { phone: '22 612 34 56', email: 'biuro@poczta.pl' })
  await addLead('oba', { phone: '22 612 34 56, 505 234 567', email: 'oba@poczta.pl' })
  expect(await ask('stacjonarny')).toMatchObject({ ok: true, kanal: 'email' })
  expect(await ask('oba')).toMatchObject({ ok: true, kanal: 'sms' })
  expect(sent.at(-1)).toMatch(/^\+48505234567 /)
  await addLead('dwa-adresy', { phone: '22 612 34 57', email: 'dwa@poczta.pl; dwa@praca.pl' })
  expect(await ask('dwa-adresy')).toMatchObject({ ok: true, kanal: 'email' })
  expect(sent.at(-1)).toMatch(/^dwa@poczta.pl /)
})

test('nobody is asked without consent or a way to reach him; a phone gets the text; a skip is noted', async () => {
  await addLead('bez-zgody', { phone: '503 234 567', zgodaKontakt: { ...zgodaKontakt, zgoda: false } })
  await addLead('bez-adresu', { phone: '504 234 567' })
  expect(await ask('bez-zgody')).toMatchObject({ powod: 'brak_zgody' })
  expect(await ask('bez-adresu')).toMatchObject({ powod: 'brak_kanalu' })
  expect(await ask('bez-adresu', 'pomin')).toMatchObject({ ok: true })
  expect((await requestOf('bez-adresu'))?.pominieto).toBeTruthy()
  expect(await ask('bez-adresu', 'telefon')).toMatchObject({
    ok: true,
    kanal: 'telefon',
    tekst: expect.stringContaining('/o/'),
  })
})

test('a request that the phone never took can be made again, and one that it took cannot', async () => {
  for (const [id, next] of [
    ['zastapiona', null],
    ['przejeta', 'received'],
  ] as const) {
    await addLead(id, { phone: '508 234 567' })
    const { tekst, telefon } = await ask(id, 'telefon')
    const signal = { number: telefon, text: tekst, timestamp: 1, status: 'pending', leadId: id }
    await server.documents.update(userPath(anna.uid), { remoteSmsSignal: signal })
    if (next) await server.documents.update(userPath(anna.uid), { 'remoteSmsSignal.status': next })
    await server.documents.update(userPath(anna.uid), { remoteSmsSignal: null })
  }
  expect(await requestOf('zastapiona')).toBeNull()
  expect(await ask('przejeta', 'telefon')).toMatchObject({ powod: 'juz_wyslano' })
})

test('a request that its server left half sent is asked again with the same link, and paid once', async () => {
  const at = new Date(Date.now() - 60_000).toISOString()
  await addLead('przerwana', { phone: '506 234 567', prosbaOpinia: { wychodziOd: at } })
  const paid = { uid: anna.uid, amount: 13 }
  const link = { leadId: 'przerwana', agentUid: anna.uid, url: review, at, isUnsure: true, paid }
  await server.documents.set(['review_links', 'abcd1234'], link)
  await server.documents.set(walletPath(anna.uid), { sms: 0 })
  expect(await ask('przerwana')).toMatchObject({ ok: true, kanal: 'sms' })
  expect(sent.at(-1)).toContain('/o/abcd1234')
  expect(await requestOf('przerwana')).toEqual({ wyslano: expect.any(String), kanal: 'sms' })
  expect(await server.documents.find(walletPath(anna.uid))).toMatchObject({ sms: 0 })
  expect(await ask('przerwana')).toMatchObject({ powod: 'juz_wyslano' })
})
