import { afterAll, beforeAll, expect, test } from 'vitest'
import { arrayUnion, type Path } from '@/core/database/documents'
import { dataPath, leadPath } from '@/core/database/paths'
import type { LeadLoan } from '@/core/records/lead'
import { allRules } from '../../access/allRules'
import { rulesFor } from '../../access/rulesFor'
import { patternSegments } from '../../database/matchesPattern'
import { stays } from '../../lifecycle/lifecycle'
import { medicalFilePath } from '../../files/medicalFiles'
import { startTestServer, type TestPerson, type TestServer } from '../../testing/startTestServer'

let server: TestServer
let agent: TestPerson, manager: TestPerson, helper: TestPerson, stranger: TestPerson

beforeAll(async () => {
  server = await startTestServer()
  agent = await server.addPerson('agent')
  helper = await server.addPerson('helper')
  manager = await server.addPerson('manager', { role: 'Manager Zespołu' })
  stranger = await server.addPerson('stranger', { role: 'Manager Zespołu', orgId: 'inne' })
})
afterAll(() => server.close())

async function attach(leadId: string, path: string) {
  const url = `${server.url}/files/${(await server.files.find(path))?.key}/plik`
  await server.documents.update(leadPath(leadId), { documents: arrayUnion({ url }) })
}

/** A client with all that can hang on him. `traces` tells where his name still stands. */
async function addClient(leadId: string) {
  const leadName = `Klient ${leadId}`
  const own = { agentUid: agent.uid, agentEmail: agent.email, orgId: 'biuro' }
  const lent = { isSupportActive: true, supporterEmail: helper.email }
  const analysis = { isAiJSON: true, aiSummary: '{"score":7}' }
  const about = { leadId, leadName }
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
  files.push(`documents/inne/${leadId}/2_od_partnera.pdf`, medicalFilePath(leadId, 'wypis'))
  for (const path of files) await server.files.save(path, Buffer.from('x'))
  await attach(leadId, `documents/inne/${leadId}/2_od_partnera.pdf`)

  return async function traces(): Promise<string[]> {
    const found: string[] = []
    for (const path of [...records.map(([stored]) => stored), ['klienci_index', leadId]]) {
      if (JSON.stringify(await server.documents.find(path)).includes(leadName)) found.push(path.join('/'))
    }
    for (const path of files) if (await server.files.find(path)) found.push(path)
    return found
  }
}

test.each(['gdprExportClient', 'gdprForgetClient'])('%s is refused to a helper and to another office', async (name) => {
  await addClient(name)
  for (const person of [helper, stranger]) expect((await server.call(person, name, { leadId: name })).status).toBe(403)
  expect((await server.call(agent, name, { leadId: 'nobody' })).status).toBe(400)
})

test('the export holds health data only for the agent of the claim', async () => {
  await addClient('exported')
  const exportedBy = async (person: TestPerson) =>
    (await server.call(person, 'gdprExportClient', { leadId: 'exported' })).answer.data
  expect(await exportedBy(agent)).toMatchObject({
    aiSummary: { score: 7 },
    consents: [{ leadId: 'exported' }],
    claims: [{ rodzaj: 'szpital', medyczne: [{ id: 'opis' }] }],
  })
  expect(JSON.stringify(await exportedBy(manager))).not.toMatch(/szpital|nogę/)
})

test('forgetting leaves no trace of the client, and touches no other', async () => {
  const [forgotten, other] = [await addClient('a'), await addClient('ab')]
  const before = await other()
  expect(before).toHaveLength(16)
  await attach('a', 'documents/biuro/ab/1_skan.pdf')

  expect((await server.call(manager, 'gdprForgetClient', { leadId: 'a' })).status).toBe(200)
  expect(await forgotten()).toEqual([])
  expect(await other()).toEqual(before)
  expect(await server.documents.find(['hard_deadlines', 'a'])).not.toBeNull()
})

test('no collection can leave a forgotten client out', async () => {
  // @ts-expect-error Its records have a `leadId`.
  rulesFor<LeadLoan>('loans', { lifecycle: stays })

  await addClient('named')
  const naming = allRules
    .filter(({ keys }) => keys?.includes('leadId'))
    .map((rules) => patternSegments(rules.collection))
  const record = { leadId: 'named', leadName: 'Klient', details: 'Klient', complaintNote: 'Klient' }
  for (const collection of naming) await server.documents.set([...collection, 'record'], record)

  await server.call(agent, 'gdprForgetClient', { leadId: 'named' })
  for (const collection of naming)
    expect(await server.documents.find([...collection, 'record']), collection.join('/')).not.toMatchObject(record)
})
