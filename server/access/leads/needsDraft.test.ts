import { afterAll, beforeAll, expect, test } from 'vitest'
import { type DokumentApk, nowyDokumentApk } from '@/core/needs/needsDocument'
import { leadPath } from '@/core/database/paths'
import type { LeadFields } from '@/core/records/lead'
import { startTestServer, type TestPerson, type TestServer } from '../../testing/startTestServer'

let server: TestServer
let agent: TestPerson
const opened = { ...nowyDokumentApk({ name: 'Ola Nowak' }, null), uwagiKlienta: 'Woli rano' }

beforeAll(async () => {
  server = await startTestServer()
  agent = await server.addPerson('agent')
  const client = { name: 'Ola Nowak', orgId: 'biuro', agentUid: agent.uid, agentEmail: agent.email }
  await server.documents.set(leadPath('ola'), client)
})
afterAll(() => server.close())

/** One of his devices saves the draft, as it was made on an earlier form. */
async function save(changes: Partial<DokumentApk>, zapisano: string, over: object = opened) {
  const analizaSzkic = { form: { ...opened, ...changes }, zapisano, autor: agent.email, over }
  await (await server.documentsOf(agent)).update(leadPath('ola'), { analizaSzkic })
  return (await server.documents.find<LeadFields>(leadPath('ola')))?.analizaSzkic
}

test('a draft that two devices fill in keeps the answers of both, whichever comes last', async () => {
  const first = { uwagiKlienta: 'Woli rano ', rekomendacja: { ...opened.rekomendacja, produkt: 'Dom Plus' } }
  // As it was typed, and with the page's own time: that page has nothing to learn.
  expect(await save(first, '2026-05-04T10:00:00.000Z')).toEqual({
    ...{ form: { ...opened, ...first }, zapisano: '2026-05-04T10:00:00.000Z', autor: agent.email },
  })

  // From a phone that was offline since half past nine.
  const rekomendacja = { ...opened.rekomendacja, suma: '500 000 zł' }
  const late = { rekomendacja, ryzyka: ['majatek.mury'], uwagiKlienta: 'Woli rano\nMa psa' }
  const stored = await save(late, '2026-05-04T09:30:00.000Z')
  expect(stored).toMatchObject({
    form: {
      rekomendacja: { produkt: 'Dom Plus', suma: '500 000 zł' },
      ryzyka: ['majatek.mury'],
      uwagiKlienta: 'Woli rano\nMa psa',
    },
  })
  expect(stored).not.toHaveProperty('over')
  expect(String(stored?.zapisano) > '2026-05-04T10:00:00.000Z').toBe(true)

  // The first device has not heard of it yet.
  const both = await save({ ...first, uwagiKlienta: 'Woli rano\nPyta o OC' }, '2026-05-04T10:00:02.000Z', {
    ...opened,
    ...first,
  })
  expect(both).toMatchObject({
    form: { ryzyka: ['majatek.mury'], uwagiKlienta: 'Woli rano\nMa psa\nPyta o OC' },
  })
})

test("whoever writes into a colleague's draft stands in it as the agent from then on", async () => {
  const begun = { ...opened, agent: { ...opened.agent, imieNazwisko: 'Piotr', numerRpu: '11200201/A' } }
  const analizaSzkic = { form: begun, zapisano: '2026-05-05T10:00:00.000Z', autor: 'piotr@biuro.pl' }
  await server.documents.update(leadPath('ola'), { analizaSzkic })
  const stored = await save({ ryzyka: ['majatek.mury'] }, '2026-05-05T11:00:00.000Z')
  expect(stored).toMatchObject({ autor: agent.email, form: { ryzyka: ['majatek.mury'], agent: opened.agent } })
})
