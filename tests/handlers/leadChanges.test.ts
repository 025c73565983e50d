// A change of status or of agent, and the undo of a deletion, against the real server and its rights.
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { updateLeadAgent, updateLeadStatus } from '@/app/handlers/leadChanges'
import { undoLastAction } from '@/app/handlers/undo'
import type { TestPerson } from '@server/testing/startTestServer'
import { closeTabsAnd, openPageAs } from '../support/officeTabs'
import { startTestOffice, type TestOffice } from '../support/testOffice'

vi.mock('@/platform/database', async (original) => (await import('../support/pageDatabase')).withPageDatabase(original))

let server: TestOffice
let agent: TestPerson, colleague: TestPerson

beforeAll(async () => {
  server = await startTestOffice()
  agent = await server.addPerson('agent')
  colleague = await server.addPerson('colleague')
})

afterAll(() => closeTabsAnd(server))

const rootWith = (state?: object) => openPageAs(server.url, agent, state)

test('in a support session a sale is dated but leaves no history entry', async () => {
  const leadId = await server.addLead(agent)
  await updateLeadStatus(rootWith({ isGhostMode: true }), leadId, 'Polisa sprzedana')
  expect(await server.storedLead(leadId)).toMatchObject({
    status: 'Polisa sprzedana',
    soldAt: expect.any(String),
    history: [],
  })
})

test("an assistant without the finance scope sells her own lead, and is told why not the adviser's", async () => {
  const leads = await Promise.all([agent, colleague].map((owner) => server.addLead(owner).then(server.storedLead)))
  const root = rootWith({ leads, actingAs: { bossUid: colleague.uid, scope: { clients: true } } })

  expect(await updateLeadStatus(root, leads[0].id, 'Polisa sprzedana')).toBe(true)
  expect(await updateLeadStatus(root, leads[1].id, 'Polisa sprzedana')).toBe(false)
  expect(root.setAiToast).toHaveBeenCalledExactlyOnceWith({
    type: 'error',
    message: expect.stringContaining('Finanse i prowizje'),
  })
})

test('a lead that is handed over from the trash keeps its number', async () => {
  const leadId = await server.addLead(agent, { deleted: true, phone: '601 234 567' })
  const trashLeads = [{ id: leadId, phone: '601 234 567' }]
  await updateLeadAgent(rootWith({ leads: [], trashLeads }), leadId, colleague.email)
  expect(await server.storedLead(leadId)).toMatchObject({ agentUid: colleague.uid, phone: '601234567' })
})

test('a lead that is handed over is new again; a client who has bought stays one', async () => {
  for (const [status, next] of [
    ['Kontakt', 'Nowy'],
    ['Polisa sprzedana', 'Polisa sprzedana'],
  ]) {
    const leadId = await server.addLead(agent, { status })
    await updateLeadAgent(rootWith({ leads: [{ id: leadId, status }], trashLeads: [] }), leadId, colleague.email)
    expect(await server.storedLead(leadId)).toMatchObject({ agentUid: colleague.uid, status: next })
  }
})

test('an undo that brings back only some of the leads is no success', async () => {
  const gone = { deleted: true, isSystemHidden: true }
  const ids = [await server.addLead(agent, gone), await server.addLead(colleague, gone)]
  const root = rootWith({ pendingUndo: { type: 'bulk_delete', ids } })
  await undoLastAction(root)

  expect(await Promise.all(ids.map(server.storedLead))).toMatchObject([{ deleted: false, isSystemHidden: false }, gone])
  expect(root.setAiToast).toHaveBeenCalledExactlyOnceWith({ type: 'error', message: expect.stringMatching(/1\D+2/) })
})
