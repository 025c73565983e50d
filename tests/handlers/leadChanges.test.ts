// A change of status or of agent, and the undo of a deletion, against the real server and its rights.
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { updateLeadAgent, updateLeadStatus } from '@/app/handlers/leadChanges'
import { undoLastAction } from '@/app/handlers/undo'
import type { Root } from '@/app/root'
import { leadPath, leadsCollection, organizationPath } from '@/core/paths'
import type { LeadFields, LoadedLead } from '@/core/records/lead'
import { startTestServer, type TestPerson, type TestServer } from '@server/testing/startTestServer'
import { clientOf } from '../support/leadScreens'
import { closeTabsAnd, openTabAs } from '../support/officeTabs'
import { page } from '../support/pageDatabase'

vi.mock('@/platform/database', async (original) => (await import('../support/pageDatabase')).withPageDatabase(original))

let server: TestServer
let agent: TestPerson, colleague: TestPerson

beforeAll(async () => {
  server = await startTestServer()
  await server.documents.set(organizationPath('biuro'), { name: 'Biuro' })
  agent = await server.addPerson('agent')
  colleague = await server.addPerson('colleague')
  page.db = openTabAs(server.url, agent)
})

afterAll(() => closeTabsAnd(server))

function rootWith(state: object = {}): Root {
  const setters = ['setAiToast', 'setExpandedLeadId', 'setPendingUndo', 'setSelectedLeadsForExport']
  const usual = { user: agent, leads: [], getDisplayName: (email: string) => email }
  return { ...Object.fromEntries(setters.map((name) => [name, vi.fn()])), ...usual, ...state } as unknown as Root
}

const addLead = (owner: TestPerson, fields: LeadFields = {}) =>
  server.documents.add([leadsCollection], { ...clientOf(owner), history: [], ...fields })
const stored = async (leadId: string) => (await server.documents.find<LoadedLead>(leadPath(leadId)))!

test('in a support session a sale is dated but leaves no history entry', async () => {
  const leadId = await addLead(agent)
  await updateLeadStatus(rootWith({ isGhostMode: true }), leadId, 'Polisa sprzedana')
  expect(await stored(leadId)).toMatchObject({ status: 'Polisa sprzedana', soldAt: expect.any(String), history: [] })
})

test("an assistant without the finance scope sells her own lead, and is told why not the adviser's", async () => {
  const leads = await Promise.all([agent, colleague].map((owner) => addLead(owner).then(stored)))
  const root = rootWith({ leads, actingAs: { bossUid: colleague.uid, scope: { clients: true } } })

  expect(await updateLeadStatus(root, leads[0].id, 'Polisa sprzedana')).toBe(true)
  expect(await updateLeadStatus(root, leads[1].id, 'Polisa sprzedana')).toBe(false)
  expect(root.setAiToast).toHaveBeenCalledExactlyOnceWith({
    type: 'error',
    message: expect.stringContaining('Finanse i prowizje'),
  })
})

test('a lead that is handed over from the trash keeps its number', async () => {
  const leadId = await addLead(agent, { deleted: true, phone: '601 234 567' })
  await updateLeadAgent(rootWith(), leadId, colleague.email)
  expect(await stored(leadId)).toMatchObject({ agentUid: colleague.uid, phone: '601 234 567' })
})

test('an undo that brings back only some of the leads is no success', async () => {
  const gone = { deleted: true, isSystemHidden: true }
  const ids = [await addLead(agent, gone), await addLead(colleague, gone)]
  const root = rootWith({ pendingUndo: { type: 'bulk_delete', ids } })
  await undoLastAction(root)

  expect(await Promise.all(ids.map(stored))).toMatchObject([{ deleted: false, isSystemHidden: false }, gone])
  expect(root.setAiToast).toHaveBeenCalledExactlyOnceWith({ type: 'error', message: expect.stringMatching(/1\D+2/) })
})
