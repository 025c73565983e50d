/*
 * Posts leads with an office's key, as an outside form would, and checks who is given the client,
 * who hears of him and what the cards keep. One server, one office and three people serve all the
 * tests, which run in order, so a test sets the distribution it depends on and takes back absences
 * and cards that would change the next one's result. Messages are read through `toldNow`, which
 * runs the queue and then empties the messenger; calling it just before an action throws away
 * whatever earlier steps had left.
 */
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { lastContactTime } from '@/core/leads/leadHistory'
import type { Lead, LeadFields } from '@/core/records/lead'
import type { ChatMessage } from '@/core/records/messages'
import {
  agentLicencesCollection,
  dataPath,
  leadPath,
  messagesCollection,
  organizationPath,
  presencePath,
  userPath,
} from '@/core/database/paths'
import { warsawToday } from '@/core/time/today'
import { where } from '@/core/database/documents'
import { startTestServer, type TestPerson, type TestServer } from '../../testing/startTestServer'

let server: TestServer
let manager: TestPerson, anna: TestPerson, jan: TestPerson
const sent: string[] = []
const refusal = { zgoda: false, data: '2026-01-05', kto: 'jan', tresc: '' }

beforeAll(async () => {
  // `push` returns the new length, so the first message is answered with '1', the second with '2'.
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
  // The second call replaces the key given by the first, which is why `first` is refused below.
  const { klucz } = (await server.call(manager, 'kluczApiBiura', { orgId: 'biuro' })).answer as { klucz: string }
  expect(await server.documents.find(organizationPath('biuro'))).toMatchObject({ apiKeyKoniec: klucz.slice(-4) })
  expect((await post(first, { phone: '501234567' })).status).toBe(401)
  expect((await post(klucz, { firstName: 'Ola', notes: 'x' })).status).toBe(400)

  // Three parts of five for Anna and two for Jan: of fifty leads that is exactly 30 and 20, even
  // though they arrive together.
  const shares = { tryb: 'wagi', wagi: { [anna.uid]: 3, [jan.uid]: 2 } }
  await server.documents.update(organizationPath('biuro'), { leadDistribution: shares })
  // The numbers run from 501234510 to 501234559. They must differ, or a later lead would be taken
  // for a client already known.
  const answers = await Promise.all(
    Array.from({ length: 50 }, (_none, n) => post(klucz, { firstName: 'Ola', lastName: n, phone: `5012345${n + 10}` })),
  )
  expect(new Set(answers.map(({ status }) => status))).toEqual(new Set([200]))
  const given = (person: TestPerson) => server.documents.count(['klienci'], [where('agentUid', '==', person.uid)])
  expect([await given(anna), await given(jan)]).toEqual([30, 20])
})

/**
 * Every call makes the former key useless, so a test must post with the one it asked for last.
 */
const issueKey = async () => String((await server.call(manager, 'kluczApiBiura', { orgId: 'biuro' })).answer.klucz)
const ownedBy = ({ uid, email }: TestPerson) => ({ agentUid: uid, agentEmail: email, orgId: 'biuro', deleted: false })
const entriesOf = async (id: string) =>
  (await server.documents.find<Lead>(leadPath(id)))!.history!.map(({ content }) => content)

/**
 * The absence starts and ends today, and both days count. It is stored under the person's uid, so
 * deleting that document brings him back.
 */
const goAway = ({ uid }: TestPerson) =>
  server.documents.set(['absences', uid], { orgId: 'biuro', userUid: uid, from: warsawToday(), to: warsawToday() })

/** What the messenger has told since the last time, by the person's name. */
async function toldNow() {
  await server.jobs.workQueue(new Date())
  // Empties rate_counters as well, so what earlier posts left there has no bearing on the next
  // ones.
  await server.pool.query('truncate rate_counters')
  const path = dataPath(messagesCollection)
  const messages = await server.documents.list<ChatMessage>(path)
  // Whatever has been read is removed, so the next call returns only what came after this one.
  for (const { id } of messages) await server.documents.delete([...path, id])
  return messages.map(({ recipientEmail, text, leadId }) => [recipientEmail!.split('@')[0], text, leadId])
}

test('whoever the office knows stays with his adviser, who hears of him, and learns nothing himself', async () => {
  const klucz = await issueKey()
  await server.documents.update(organizationPath('biuro'), { leadDistribution: { tryb: 'rotacja' } })
  const policies = [{ insurer: 'Warta', number: '1' }]
  // Two numbers share one field, and the form below writes the second in another way, with +48 and
  // dashes. It must still be recognised.
  const insured = { name: 'Zofia Bąk', phone: '22 621 30 40, 601 700 800', email: 'zofia@poczta.example', policies }
  await server.documents.set(leadPath('insured'), { ...ownedBy(jan), ...insured, history: [] })
  // An earlier form had made a second card of her.
  await server.documents.set(leadPath('double'), { ...ownedBy(anna), ...insured, policies: [], history: [] })
  await server.documents.set(leadPath('waiting'), {
    orgId: 'biuro',
    name: 'Iga Lis',
    phone: '601700900',
    deleted: false,
  })
  // Drops whatever the setup itself may have caused to be sent.
  await toldNow()
  const cards = await server.documents.count(['klienci'])

  const form = { firstName: 'Zofia', lastName: 'Bąk', phone: '+48 601-700-800', notes: 'Szkoda w mieszkaniu' }
  const answers = await Promise.all([post(klucz, form), post(klucz, form)])
  const ids = await Promise.all(answers.map(async (answer) => ((await answer.json()) as { id: string }).id))
  // Three different ids mean that neither answer names the card 'insured', and that the two
  // answers differ from each other. The sender cannot tell that the client was known.
  expect(new Set([...ids, 'insured']).size).toBe(3)
  // Both forms are kept in the history, though they came at the same moment.
  expect(await entriesOf('insured')).toEqual([expect.stringMatching(/601-700-800\.\nSzkoda/), expect.anything()])
  // Two forms, but one message. It goes to Jan, whose card has the policy, and not to Anna, who
  // holds the double.
  expect(await toldNow()).toEqual([['jan', 'Klient czeka na telefon\nZofia Bąk', 'insured']])
  // He has written, and nobody has rung him yet.
  expect(lastContactTime((await server.documents.find<Lead>(leadPath('insured')))!)).toBeNull()

  // A call that nobody took, and one of whoever has no adviser yet.
  await post(klucz, { phone: '601700800', source: 'Centrala' })
  await post(klucz, { phone: '601700900' })
  // Sorted, because the order of the messages is not part of what is promised.
  expect((await toldNow()).toSorted()).toEqual([
    ['jan', 'Klient czeka na telefon\n601700800', 'insured'],
    ['manager', 'Klient czeka na telefon\n601700900', 'waiting'],
  ])

  // Only the e-mail matches, and that with a capital letter. The name and the phone are new.
  const stranger = { firstName: 'Adam', phone: '699000111', email: 'Zofia@poczta.example' }
  await post(klucz, stranger)
  expect((await entriesOf('insured')).at(-1)).toContain('Inne niż na karcie: imię i nazwisko, telefon.')
  // What differs is told in the history; the card's own name, numbers and policies stay as they
  // were.
  expect(await server.documents.find(leadPath('insured'))).toMatchObject(insured)
  expect(await server.documents.count(['klienci'])).toBe(cards)

  // The manager hears of a client whose adviser is switched off, by the name that she may see.
  const former = await server.addPerson('former', { isBlocked: true })
  // The card now belongs to somebody who is blocked, so a message to him would reach nobody.
  await server.documents.update(leadPath('insured'), ownedBy(former))
  await toldNow()
  await post(klucz, form)
  expect(await toldNow()).toEqual([['manager', 'Klient czeka na telefon\nZofia B.***', 'insured']])

  // The card has entries from the steps above, so twenty more would take it past twenty. It stops
  // there, and the forms beyond that add one new card in all, not one each.
  for (let n = 0; n < 20; n++) await post(klucz, form)
  expect(await entriesOf('insured')).toHaveLength(20)
  expect(await server.documents.count(['klienci'])).toBe(cards + 1)
})

test('whoever speaks for a company is known by his own number, and an archived client goes back to his adviser', async () => {
  const klucz = await issueKey()
  await server.documents.update(organizationPath('biuro'), { leadDistribution: { tryb: 'agent', agentUid: anna.uid } })
  // The firm's own number differs from that of the man who speaks for it. The form brings his name
  // and his number.
  const firm = { name: 'Tartak Sosna', phone: '22 600 10 10', managerName: 'Karol Sosna', managerPhone: '601 800 100' }
  await server.documents.set(leadPath('firm'), { ...ownedBy(jan), ...firm, clientType: 'Instytucja', history: [] })
  const archived = { ...ownedBy(jan), name: 'Olga Maj', phone: '601800200', history: [], deleted: true }
  await server.documents.set(leadPath('archived'), archived)

  await post(klucz, { firstName: 'Karol', lastName: 'Sosna', phone: '601800100' })
  // His name is not the firm's, yet no difference may be noted, since he matches the card's
  // manager.
  expect(await entriesOf('firm')).toEqual([expect.not.stringContaining('Inne niż')])

  // His own card is meant, though his firm bears his name too and is insured.
  const trader = { ...ownedBy(jan), phone: '601800400', history: [] }
  const policies = [{ insurer: 'Warta', number: '2' }]
  await server.documents.set(leadPath('a-van'), { ...trader, name: 'Transport Adam Wilk', policies })
  await server.documents.set(leadPath('himself'), { ...trader, name: 'Adam Wilk' })
  await post(klucz, { firstName: 'Adam', lastName: 'Wilk', phone: '601800400' })
  // Both cards have the same number. The one whose name matches exactly gets the entry, although
  // the other has a policy.
  expect([await entriesOf('a-van'), await entriesOf('himself')]).toEqual([[], [expect.any(String)]])

  // Tells who was given the new client, then deletes the card. Left in place, it would make the
  // next form with that number one of a known client.
  async function takerOf(phone: string) {
    const { id } = (await (await post(klucz, { firstName: 'Olga', lastName: 'Maj', phone })).json()) as { id: string }
    const { agentUid } = (await server.documents.find<LeadFields>(leadPath(id)))!
    await server.documents.delete(leadPath(id))
    return agentUid
  }
  // The archived card sends the client back to Jan, against the office's choice of Anna. A number
  // that nobody knows goes to Anna.
  expect(await takerOf('601800200')).toBe(jan.uid)
  expect(await takerOf('601800300')).toBe(anna.uid)
  await goAway(jan)
  // With Jan away the old tie no longer counts, and the office's choice applies again.
  expect(await takerOf('601800200')).toBe(anna.uid)
  await server.documents.delete(['absences', jan.uid])
  // The archived card only pointed to the adviser; nothing was written on it.
  expect(await entriesOf('archived')).toEqual([])
  for (const id of ['firm', 'archived', 'a-van', 'himself']) await server.documents.delete(leadPath(id))
})

test('while his adviser is away, somebody who is there hears of a client who waits', async () => {
  const klucz = await issueKey()
  const lent = { isSupportActive: true, supporterEmail: anna.email }
  const client = { ...ownedBy(jan), name: 'Ewa Sikora', phone: '601700777', history: [] }
  await server.documents.set(leadPath('guarded'), client)
  async function told() {
    await toldNow()
    await post(klucz, { firstName: 'Ewa', lastName: 'Sikora', phone: '601700777' })
    // The second line of the message holds the name: 'Klient czeka na telefon' and 'Ewa Sikora'
    // become 'jan: Ewa Sikora'.
    return (await toldNow()).map(([name, text]) => `${name}: ${text!.split('\n')[1]}`).toSorted()
  }
  // There he finds it himself, and whoever has borrowed the client does too.
  async function toldOfPortal() {
    await server.documents.add(['panel_requests'], { leadId: 'guarded', orgId: 'biuro', typ: 'szkoda', status: 'nowa' })
    return toldNow()
  }
  expect(await told()).toEqual(['jan: Ewa Sikora'])
  expect(await toldOfPortal()).toEqual([])
  await goAway(jan)
  // Jan is still told, and the manager besides. She sees the name masked, followed by whose client
  // it is.
  expect(await told()).toEqual(['jan: Ewa Sikora', 'manager: Ewa S.*** · jan'])
  expect(await toldOfPortal()).toEqual([['manager', 'Prośba klienta z panelu\nEwa S.*** · jan', 'guarded']])
  await server.documents.update(leadPath('guarded'), lent)
  // Anna has borrowed the client, so she hears the full name, and the manager is no longer needed.
  expect(await told()).toEqual(['anna: Ewa Sikora · jan', 'jan: Ewa Sikora'])
  expect(await toldOfPortal()).toEqual([])
  await goAway(anna)
  // With both away the manager is told again, in addition to them and not in their place.
  expect(await told()).toEqual(['anna: Ewa Sikora · jan', 'jan: Ewa Sikora', 'manager: Ewa S.*** · jan'])
  // Telling others moves nothing: the client is still Jan's and still lent to Anna.
  expect(await server.documents.find(leadPath('guarded'))).toMatchObject({ ...ownedBy(jan), ...lent })
  for (const { uid } of [jan, anna]) await server.documents.delete(['absences', uid])
})

test('while only his assistant is there, she hears who waits, and gets new clients for him when all are away', async () => {
  const klucz = await issueKey()
  await server.documents.update(organizationPath('biuro'), { leadDistribution: { tryb: 'rotacja' } })
  const ola = await server.addPerson('ola')
  const access = { bossUid: jan.uid, assistantUid: ola.uid, orgId: 'biuro', status: 'active', scope: { clients: true } }
  await server.documents.set(['delegations', 'jan_ola'], access)
  const client = { ...ownedBy(jan), history: [] }
  await server.documents.set(leadPath('served'), { ...client, name: 'Iwo Rak', phone: '601700111' })
  // The same adviser, but this client is marked private, which keeps him from the assistant.
  await server.documents.set(leadPath('kept'), {
    ...client,
    ...{ name: 'Ida Sum', phone: '601700222', secretariatMode: 'private' },
  })
  const told = async (phone: string) => {
    await toldNow()
    await post(klucz, { phone })
    return (await toldNow()).map(([name]) => name).toSorted()
  }
  expect(await told('601700111')).toEqual(['jan'])
  await goAway(jan)
  expect(await told('601700111')).toEqual(['jan', 'ola'])
  // Ola may not hear of a private client, so the manager is told in her stead.
  expect(await told('601700222')).toEqual(['jan', 'manager'])
  await server.documents.add(['panel_requests'], { leadId: 'served', orgId: 'biuro', typ: 'szkoda', status: 'nowa' })
  expect(await toldNow()).toEqual([['ola', 'Prośba klienta z panelu\nIwo Rak · jan', 'served']])

  for (const person of [anna, manager]) await goAway(person)
  // Nobody knows this number, so it is a new client. All three advisers are away; Jan is given him
  // because Ola is there to serve him.
  expect(await told('601700333')).toEqual(['jan', 'ola'])
  // From here Ola no longer takes new clients for Jan, so the next one is left to the manager.
  await server.documents.update(['delegations', 'jan_ola'], { intake: 'selected' })
  expect(await told('601700444')).toEqual(['manager'])
  for (const { uid } of [jan, anna, manager]) await server.documents.delete(['absences', uid])
  // Ola and her access must go, as the following tests name exactly who is told and who gets a
  // turn.
  await server.documents.delete(userPath(ola.uid))
  await server.documents.delete(['delegations', 'jan_ola'])
})

test('of two hundred at one moment none is lost, and whoever is given one hears of it', async () => {
  const klucz = await issueKey()
  await server.documents.update(organizationPath('biuro'), { leadDistribution: { tryb: 'rotacja' } })
  await toldNow()
  const cards = await server.documents.count(['klienci'])
  // The numbers run from 503000000 to 503000199, so each form is a client of its own and the count
  // below must grow by 200.
  const answers = await Promise.all(
    Array.from({ length: 200 }, (_none, n) => post(klucz, { firstName: 'Ola', phone: String(503000000 + n) })),
  )
  expect(new Set(answers.map(({ status }) => status))).toEqual(new Set([200]))
  expect(await server.documents.count(['klienci'])).toBe(cards + 200)
  // Three messages for two hundred clients: whoever is given many at once is told once.
  expect((await toldNow()).map(([name]) => name).toSorted()).toEqual(['anna', 'jan', 'manager'])

  // Under 'pula' the client gets no adviser, so the manager hears that he waits for one.
  await server.documents.update(organizationPath('biuro'), { leadDistribution: { tryb: 'pula' } })
  await post(klucz, { firstName: 'Ewa', lastName: 'Sum', phone: '503111222' })
  expect(await toldNow()).toEqual([['manager', 'Nowy klient czeka na opiekuna\nEwa Sum · API', expect.any(String)]])
})

test('in turn, clients go neither to whoever is away nor to an assistant, unless she was chosen by name', async () => {
  const { klucz } = (await server.call(manager, 'kluczApiBiura', { orgId: 'biuro' })).answer as { klucz: string }
  const ewa = await server.addPerson('ewa')
  // Ewa is an assistant of Anna's, which by itself keeps her out of the turns.
  const serves = { bossUid: anna.uid, assistantUid: ewa.uid, orgId: 'biuro', status: 'active' }
  await server.documents.set(['delegations', 'ewa'], serves)
  const today = warsawToday()
  // The holiday has no end, and its substitute is free text with a phone number. Both are read
  // below: the end becomes today, and the text becomes Ewa's uid.
  const holiday = { od: today, do: '', powod: 'operacja', zastepstwo: 'Ewa (tel. 501 000 000)' }
  const papers = { orgId: 'biuro', agentUid: jan.uid, nieobecnosci: [holiday] }
  await server.documents.set([agentLicencesCollection, jan.uid], papers)
  // Nothing was written to 'absences' here: the entry follows from the adviser's papers.
  expect(await server.documents.list(['absences'])).toMatchObject([
    { userUid: jan.uid, to: today, kind: 'Inne', substituteUid: ewa.uid },
  ])

  // Counts on through all the calls of `takers`, so no form is ever taken for an earlier client.
  let phone = 502000000
  async function takers(leadDistribution: object, count: number) {
    await server.documents.update(organizationPath('biuro'), { leadDistribution })
    const before = await server.documents.ids(['klienci'])
    for (let n = 0; n < count; n++) await post(klucz, { firstName: 'Iza', phone: String(phone++) })
    const leads = await server.documents.list<LeadFields>(['klienci'])
    // The new cards are those whose ids were not there before. A set is enough, since only who got
    // a turn matters, not how many.
    return new Set(leads.filter(({ id }) => !before.includes(id)).map(({ agentUid }) => agentUid))
  }
  // Jan is away and Ewa assists, so four clients leave two for each of the others.
  expect(await takers({ tryb: 'rotacja' }, 4)).toEqual(new Set([anna.uid, manager.uid]))
  const giveEwa = (id: string) =>
    server.documents.set(['klienci', id], { agentUid: ewa.uid, agentEmail: ewa.email, orgId: 'biuro' })
  // A card entered under her name by mistake makes no adviser of her.
  for (const id of ['first', 'second']) await giveEwa(id)
  expect(await takers({ tryb: 'rotacja' }, 4)).toEqual(new Set([anna.uid, manager.uid]))
  // Anybody can name a colleague as his assistant, and must not get her turns by that.
  await giveEwa('third')
  // With a third card Ewa counts as an adviser. Six clients give each of the three at least one
  // turn.
  expect(await takers({ tryb: 'rotacja' }, 6)).toEqual(new Set([anna.uid, manager.uid, ewa.uid]))
  // Whoever has never opened the app is no help to them, and a director has others for that.
  for (const { email } of [ewa, manager]) await server.documents.set(presencePath(email), { email, orgId: 'biuro' })
  // Ewa and the manager now have presence records and Anna has none, so she drops out.
  expect(await takers({ tryb: 'rotacja' }, 4)).toEqual(new Set([manager.uid, ewa.uid]))
  await server.documents.update(userPath(manager.uid), { strukturaId: 'struktura' })
  // A manager with a strukturaId gives way as long as somebody else can take the client.
  expect(await takers({ tryb: 'rotacja' }, 4)).toEqual(new Set([ewa.uid]))
  await server.documents.delete(presencePath(ewa.email))
  // Without her presence record Ewa drops out too. Then the manager is used after all, so that no
  // client is left without an adviser.
  expect(await takers({ tryb: 'rotacja' }, 4)).toEqual(new Set([manager.uid]))
  // Weights and a choice by name are followed as they stand: Anna has no presence record, Ewa
  // assists and Jan is away, yet each gets the clients meant for them.
  expect(await takers({ tryb: 'wagi', wagi: { [anna.uid]: 1 } }, 2)).toEqual(new Set([anna.uid]))
  expect(await takers({ tryb: 'agent', agentUid: ewa.uid }, 1)).toEqual(new Set([ewa.uid]))
  expect(await takers({ tryb: 'agent', agentUid: jan.uid }, 1)).toEqual(new Set([jan.uid]))
  await server.documents.update([agentLicencesCollection, jan.uid], { nieobecnosci: [] })
  // Emptying the list in the papers takes the absence away with it.
  expect(await server.documents.list(['absences'])).toEqual([])
})

test('an automatic SMS goes once, by day, to new clients only, from the balance of their agent', async () => {
  const now = new Date()
  const noon = new Date(now.getTime() + 86_400_000)
  // Tomorrow at 11:00 UTC is noon or one o'clock in Warsaw, so it is daytime in winter and in
  // summer alike, and later than anything added here.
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
  // Added while Jan has no balance. The queue must send nothing, and the top-up below must not
  // bring this greeting back.
  const penniless = await add({})
  await server.jobs.workQueue(noon)
  expect(sent).toEqual([])

  const owner = await server.addPerson('owner')
  expect(
    (await server.call(owner, 'rozliczenia', { akcja: 'doladuj', cel: 'sms', id: jan.uid, kwota: 26 })).status,
  ).toBe(200)
  // Of these three only the first may be greeted: the second was imported, and the third refused
  // contact.
  const greeted = await add({})
  await add({ source: 'Import (Excel)' })
  await add({ phone: '502 234 567', zgodaKontakt: refusal })
  await server.jobs.workQueue(noon)
  // A second run at the same hour must not send the greeting again.
  await server.jobs.workQueue(noon)
  await vi.waitFor(() => expect(sent).toEqual(['+48501234567 Witaj Ola Sowa']))
  // One message has taken 13 of the 26. A second one would have left 0.
  expect(await server.documents.find(['wallets', jan.uid])).toMatchObject({ sms: 13 })
  expect((await server.documents.find<Lead>(['klienci', greeted]))?.history).toMatchObject([
    { content: 'WYSŁANO SMS (automatyczny): Witaj Ola Sowa', user: jan.email },
  ])
  // The client from before the top-up has no entry, so no greeting was noted for him later either.
  expect((await server.documents.find<Lead>(['klienci', penniless]))?.history).toEqual([])
})
