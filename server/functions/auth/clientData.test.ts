/*
 * Checks on a running test server what the export and the forgetting of a client reach, and who
 * may ask for them. `addClient` builds a client with records and files in many places and returns
 * a function that lists where he can still be found, so a test can compare before and after. The
 * other tests lay out their own cards, calls and journal entries. All share one server and four
 * people, which is why each test uses client ids of its own.
 */
import { afterAll, beforeAll, expect, test } from 'vitest'
import { arrayUnion, documentIdIn, type Path, where } from '@/core/database/documents'
import {
  auditLogsCollection,
  dataPath,
  leadPath,
  leadsCollection,
  messagesCollection,
  officeInboundCollection,
} from '@/core/database/paths'
import type { LeadFields, LeadLoan } from '@/core/records/lead'
import type { ChatMessage } from '@/core/records/messages'
import { allRules } from '../../access/allRules'
import { rulesFor } from '../../access/rulesFor'
import { patternSegments } from '../../database/matchesPattern'
import { stays } from '../../lifecycle/lifecycle'
import { medicalFilePath } from '../../files/medicalFiles'
import { startTestServer, type TestPerson, type TestServer } from '../../testing/startTestServer'

let server: TestServer
/**
 * Agent, helper and manager are compared within one office; the stranger is a manager too, but of
 * the office `inne`, so a refusal to him comes from the office and not from the role.
 */
let agent: TestPerson, manager: TestPerson, helper: TestPerson, stranger: TestPerson

beforeAll(async () => {
  server = await startTestServer()
  agent = await server.addPerson('agent')
  helper = await server.addPerson('helper')
  manager = await server.addPerson('manager', { role: 'Manager Zespołu' })
  stranger = await server.addPerson('stranger', { role: 'Manager Zespołu', orgId: 'inne' })
})
afterAll(() => server.close())

/**
 * Links a stored file on the client's card by the key under which the server keeps it. The file
 * must be saved first, or the address holds no key.
 */
async function attach(leadId: string, path: string) {
  const url = `${server.url}/files/${(await server.files.find(path))?.key}/plik`
  await server.documents.update(leadPath(leadId), { documents: arrayUnion({ url }) })
}

/** A client with all that can hang on him. `traces` tells where his name still stands. */
async function addClient(leadId: string) {
  const leadName = `Klient ${leadId}`
  const own = { agentUid: agent.uid, agentEmail: agent.email, orgId: 'biuro' }
  // The helper supports this client, and is still refused the export and the forgetting below.
  const lent = { isSupportActive: true, supporterEmail: helper.email }
  // Stored as a JSON string; the export is expected to give it back parsed, as `{ score: 7 }`.
  const analysis = { isAiJSON: true, aiSummary: '{"score":7}' }
  const about = { leadId, leadName }
  // The records hang on the client in different ways: by their path, by a `leadId` field, or with
  // his name inside a title or a free text. Forgetting has to find each of these kinds.
  const records: [Path, object][] = [
    [leadPath(leadId), { name: leadName, ...own, ...lent, ...analysis }],
    [['szkody', leadId], { ...about, ...own, osobowa: true, rodzaj: 'szpital' }],
    [['szkody', leadId, 'medyczne', 'opis'], { tekst: `${leadName} złamał nogę` }],
    [['hard_deadlines', `szk_${leadId}_oc_90`], { leadId, szkodaId: leadId, title: `Wypłata: ${leadName}` }],
    [['audit_logs', leadId], { leadId, details: leadName }],
    [dataPath('messages', leadId), { leadId, text: leadName }],
    ...['consents', 'call_events', 'leadLoans', 'hard_deadlines'].map((name): [Path, object] => [
      [name, leadId],
      about,
    ]),
  ]
  for (const [path, data] of records) await server.documents.set(path, data)
  const files = ['documents', 'portfele', 'szkody'].map((folder) => `${folder}/biuro/${leadId}/1_skan.pdf`)
  // Two files lie outside the folders of his own office: one in that of a partner office, one
  // where medical files are kept.
  files.push(`documents/inne/${leadId}/2_od_partnera.pdf`, medicalFilePath(leadId, 'wypis'))
  for (const path of files) await server.files.save(path, Buffer.from('x'))
  // The partner's file is also linked on the card, unlike the others.
  await attach(leadId, `documents/inne/${leadId}/2_od_partnera.pdf`)

  return async function traces(): Promise<string[]> {
    const found: string[] = []
    // The index entry is not written above, yet it is looked up as well, since the server makes it
    // from the card.
    for (const path of [...records.map(([stored]) => stored), ['klienci_index', leadId]]) {
      // A record counts only while it contains the name, so one that stays without it is no trace.
      // A missing one reads as null and does not match either.
      if (JSON.stringify(await server.documents.find(path)).includes(leadName)) found.push(path.join('/'))
    }
    // Files have no name to search for, so their mere existence counts.
    for (const path of files) if (await server.files.find(path)) found.push(path)
    return found
  }
}

test.each(['gdprExportClient', 'gdprForgetClient'])('%s is refused to a helper and to another office', async (name) => {
  await addClient(name)
  for (const person of [helper, stranger]) expect((await server.call(person, name, { leadId: name })).status).toBe(403)
  // For a client who does not exist even the agent gets a 400, not the 403 of a missing right.
  expect((await server.call(agent, name, { leadId: 'nobody' })).status).toBe(400)
})

test('the export holds health data only for the agent of the claim, and no consent of his wife', async () => {
  await addClient('exported')
  // His wife's consent hangs on the same `leadId` but carries her name. The card is renamed to
  // Adam Lis below, so that even the surname is the same.
  const ofWife = { leadId: 'exported', leadName: 'Ewa Lis', registeredBy: 'KELVO' }
  await server.documents.set(['consents', 'wife'], ofWife)
  await server.documents.update(leadPath('exported'), { name: 'Adam Lis' })
  const exportedBy = async (person: TestPerson) =>
    (await server.call(person, 'gdprExportClient', { leadId: 'exported' })).answer.data
  // `toMatchObject` compares the length of arrays, so a second consent in the export would fail
  // here.
  expect(await exportedBy(agent)).toMatchObject({
    aiSummary: { score: 7 },
    consents: [{ leadId: 'exported' }],
    claims: [{ rodzaj: 'szpital', medyczne: [{ id: 'opis' }] }],
  })
  // The first word is the kind of the claim, the second stands in its medical description; a
  // manager's export may contain neither.
  expect(JSON.stringify(await exportedBy(manager))).not.toMatch(/szpital|nogę/)
})

test("a manager's export is noted where the client's agent reads it, and says who has the health data", async () => {
  await addClient('told')
  const { answer } = await server.call(manager, 'gdprExportClient', { leadId: 'told' })
  expect(answer.healthDataWith).toBe(agent.email)
  // The agent has the health data in his own export, so there is nobody to name.
  expect((await server.call(agent, 'gdprExportClient', { leadId: 'told' })).answer.healthDataWith).toBeUndefined()
  const { history } = (await server.documents.find<LeadFields>(leadPath('told')))!
  expect(history).toMatchObject([{ user: manager.email, content: 'Pobrano kopię danych klienta (RODO).' }])

  const gone = await server.addPerson('gone', { isBlocked: true })
  // The client now belongs to a blocked agent. The answer is then an empty string: health data
  // exist, but there is no one to ask for them.
  await server.documents.update(leadPath('told'), { agentUid: gone.uid, agentEmail: gone.email })
  expect((await server.call(manager, 'gdprExportClient', { leadId: 'told' })).answer.healthDataWith).toBe('')
})

test('forgetting names what else stands at his number, and erases only what was chosen', async () => {
  const own = { agentUid: agent.uid, agentEmail: agent.email, orgId: 'biuro' }
  const ofManager = { agentUid: manager.uid, agentEmail: manager.email, orgId: 'biuro' }
  // Each card tries one case against `asked`: `twice` has the same number written differently and
  // is deleted already, `brother` shares only the address, in other capitals, and `elsewhere` has
  // the number but belongs to another office.
  const cards: Record<string, object> = {
    asked: { ...ofManager, name: 'Ola Wilk', phone: '+48 601 202 303', email: 'ola@poczta.example' },
    twice: { ...own, name: 'Ola Wilk', phone: '601202303', deleted: true, isSystemHidden: true },
    brother: { ...own, name: 'Jan Wilk', email: 'OLA@poczta.example' },
    elsewhere: { orgId: 'inne', agentUid: stranger.uid, name: 'Ola Wilk', phone: '601202303' },
  }
  for (const [id, card] of Object.entries(cards)) await server.documents.set(leadPath(id), card)
  const call = { orgId: 'biuro', createdBy: agent.email, fromName: 'Ola', fromPhone: '601 202 303', createdAt: '2026' }
  // Only `noted` should be offered: `ofCard` belongs to a card already, and `other` came from a
  // different number.
  const calls = { noted: call, ofCard: { ...call, leadId: 'brother' }, other: { ...call, fromPhone: '601 000 000' } }
  for (const [id, data] of Object.entries(calls)) await server.documents.set([officeInboundCollection, id], data)

  const { answer } = await server.call(manager, 'gdprOtherRecords', { leadId: 'asked' })
  // The length is checked separately because `arrayContaining` allows further cards; it is used
  // since the order does not matter.
  expect(answer.cards).toHaveLength(2)
  expect(answer.cards).toEqual(
    expect.arrayContaining([
      { id: 'twice', name: 'Ola W.***', agentEmail: agent.email, isDeletedForGood: true },
      { id: 'brother', name: 'Jan W.***', agentEmail: agent.email, isDeletedForGood: false },
    ]),
  )
  expect(answer.calls).toMatchObject([{ id: 'noted' }])
  // Whoever writes a colleague's number on a card of his own learns nothing of that colleague's clients.
  const probing = (await server.call(agent, 'gdprOtherRecords', { leadId: 'brother' })).answer
  expect([probing.cards, probing.calls]).toEqual([[], []])

  // Two of these were never offered: `elsewhere` lies in another office and `other` has another
  // number. Both must survive although they are asked for, while `brother` was offered and is left
  // out.
  const others = ['twice', 'noted', 'elsewhere', 'other']
  expect((await server.call(manager, 'gdprForgetClient', { leadId: 'asked', others })).status).toBe(200)
  // Limited to the cards of this test, as the server holds clients of other tests too.
  const left = await server.documents.ids([leadsCollection], [documentIdIn(Object.keys(cards))])
  expect(left.toSorted()).toEqual(['brother', 'elsewhere'])
  expect((await server.documents.ids([officeInboundCollection])).toSorted()).toEqual(['ofCard', 'other'])
})

test("an agent who forgets a client learns nothing of a colleague's card, and the manager hears of it", async () => {
  const who = { orgId: 'biuro', name: 'Ewa Lis', phone: '601 505 606' }
  const ofHelper = { agentUid: helper.uid, agentEmail: helper.email }
  await server.documents.set(leadPath('ewa'), { ...who, agentUid: agent.uid, agentEmail: agent.email })
  await server.documents.set(leadPath('ewas'), { ...who, ...ofHelper })
  // His number differs in the last digit, 607 instead of 606, so no message may come about him.
  await server.documents.set(leadPath('husband'), { ...who, name: 'Jan Lis', phone: '601505607', ...ofHelper })
  const told = async () => {
    const ofManager = [where('recipientEmail', '==', manager.email), where('leadId', 'in', ['ewa', 'ewas', 'husband'])]
    return server.documents.list<ChatMessage>(dataPath(messagesCollection), ofManager)
  }

  const { answer } = await server.call(agent, 'gdprForgetClient', { leadId: 'ewa' })
  // The exact comparison matters: any further field could give away that a colleague has the same
  // person.
  expect(answer).toEqual({ ok: true, success: true })
  const [message, ...others] = await told()
  expect(others).toEqual([])
  // The message points to the colleague's card by its id only; the manager can open it, and the
  // text itself names nobody.
  expect(message).toMatchObject({ leadId: 'ewas', text: expect.stringContaining('leadId=ewas') })
  expect(message.text).not.toMatch(/Ewa|Lis/)

  await server.call(manager, 'gdprForgetClient', { leadId: 'ewas' })
  // Forgetting the second card also removes the message that pointed to it.
  expect(await told()).toEqual([])
})

test('the journal names no client whom the office hides from its manager', async () => {
  // The name contains quotation marks itself, so cutting at the second one would leave `Janek"
  // Kowal"` behind.
  const details = 'Zarejestrowano zgodę (telefon) klienta "Jan "Janek" Kowal" (ID: x).'
  const entry = {
    orgId: 'biuro',
    leadId: 'x',
    type: 'info',
    action: 'RODO',
    user: agent.email,
    timestamp: '2026',
    details,
  }
  await server.documents.set([auditLogsCollection, 'named'], entry)
  // Read with the manager's access, since the name is taken out for him on reading.
  const read = await (await server.documentsOf(manager)).find([auditLogsCollection, 'named'])
  expect(read).toMatchObject({ details: 'Zarejestrowano zgodę (telefon) klienta (ID: x).' })
})

test('forgetting leaves no trace of the client, and touches no other', async () => {
  // One id is the beginning of the other, so a search by prefix instead of the whole id would also
  // hit `ab`.
  const [forgotten, other] = [await addClient('a'), await addClient('ab')]
  const before = await other()
  // Ten records, the index entry and five files make 16; a lower number would mean that the
  // fixture itself is incomplete and the test proves less.
  expect(before).toHaveLength(16)
  // The card of `a` now links a file of `ab`. A link alone must not get another client's file
  // erased.
  await attach('a', 'documents/biuro/ab/1_skan.pdf')

  expect((await server.call(manager, 'gdprForgetClient', { leadId: 'a' })).status).toBe(200)
  expect(await forgotten()).toEqual([])
  expect(await other()).toEqual(before)
  // This deadline may stay, but without the name, as `traces` found nothing.
  expect(await server.documents.find(['hard_deadlines', 'a'])).not.toBeNull()
})

// The first half is a check by the type checker: rules that let records with a `leadId` simply
// stay must not compile. If they did, the marked line would be reported as an error for expecting
// one. The second half runs against all existing rules.
test('no collection can leave a forgotten client out', async () => {
  // @ts-expect-error Its records have a `leadId`.
  rulesFor<LeadLoan>('loans', { lifecycle: stays })

  await addClient('named')
  // Collections are taken from the rules themselves, so a new one with a `leadId` key is tested
  // without a change here.
  const naming = allRules
    .filter(({ keys }) => keys?.includes('leadId'))
    .map((rules) => patternSegments(rules.collection))
  const record = { leadId: 'named', leadName: 'Klient', details: 'Klient', complaintNote: 'Klient' }
  // The id `record` says nothing about the client, so these can only be found by their `leadId`.
  for (const collection of naming) await server.documents.set([...collection, 'record'], record)

  await server.call(agent, 'gdprForgetClient', { leadId: 'named' })
  // Passes when the record is gone or when at least one of the four fields has changed.
  for (const collection of naming)
    expect(await server.documents.find([...collection, 'record']), collection.join('/')).not.toMatchObject(record)
})
