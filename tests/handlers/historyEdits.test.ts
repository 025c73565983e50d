// The card's changes to a lead's history, against the real server and its rights.
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { handleDeleteHistoryItem, saveEditedHistoryNote } from '@/app/handlers/editHistory'
import { deleteHistoryItem, undoLastAction } from '@/app/handlers/undo'
import { noteCardOpened } from '@/app/handlers/noteCardOpened'
import { makeHistoryEntry } from '@/core/leads/leadHistory'
import { maskLeadForManager } from '@/core/leads/maskLead'
import type { Lead, LeadFields } from '@/core/records/lead'
import { appendLeadHistory } from '@/leads/leadData'
import type { TestPerson } from '@server/testing/startTestServer'
import { closeTabsAnd, openPageAs, openTabAs } from '../support/officeTabs'
import { startTestOffice, type TestOffice } from '../support/testOffice'

vi.mock('@/platform/database', async (original) => (await import('../support/pageDatabase')).withPageDatabase(original))

let server: TestOffice
let agent: TestPerson, manager: TestPerson

beforeAll(async () => {
  server = await startTestOffice()
  agent = await server.addPerson('agent')
  manager = await server.addPerson('manager', { role: 'Manager Zespołu' })
})

afterAll(() => closeTabsAnd(server))

/** With the edit window on the entry "first". */
const rootOf = (person: TestPerson, leadId: string) =>
  openPageAs(server.url, person, {
    maskLead: <L extends Lead>(lead: L) => maskLeadForManager(lead, person, person === manager),
    noteToEdit: { leadId, noteId: 'first', content: '' },
  })

function addLead(fields: LeadFields = {}): Promise<string> {
  const history = ['first', 'second'].map((id) => ({ ...makeHistoryEntry('note', id, agent.email), id }))
  return server.addLead(agent, { history, ...fields })
}

test('an entry edited twice bears its prefix once and keeps its author, kind and date', async () => {
  const leadId = await addLead()
  const [before, untouched] = (await server.storedLead(leadId)).history
  const root = rootOf(agent, leadId)

  await saveEditedHistoryNote(root, 'Ma psa')
  await saveEditedHistoryNote(root, `${(await server.storedLead(leadId)).history[0].content} i kota`)

  expect((await server.storedLead(leadId)).history).toEqual([
    { ...before, content: 'Notatka: Ma psa i kota', dateEdited: expect.any(String) },
    untouched,
  ])
  expect(root.setIsEditNoteModalOpen).toHaveBeenCalledWith(false)
})

test('an edit, a deletion and the notes of a second writer at the same moment all last', async () => {
  const leadId = await addLead()
  const managersTab = openTabAs(server.url, manager)
  const root = rootOf(agent, leadId)
  const notes = ['a', 'b', 'c']

  await Promise.all([
    saveEditedHistoryNote(root, 'Poprawione'),
    handleDeleteHistoryItem(root, leadId, 'second'),
    ...notes.map((note) => appendLeadHistory(managersTab, leadId, makeHistoryEntry('note', note, manager.email))),
  ])

  await expect
    .poll(async () => (await server.storedLead(leadId)).history.map(({ content }) => content))
    .toEqual(['Notatka: Poprawione', 'second', ...notes])
  expect((await server.storedLead(leadId)).history[1]).toMatchObject({ deleted: true, deletedBy: agent.email })
  expect(root.setAiToast).not.toHaveBeenCalled()
})

test('a deleted entry can be taken back, but its offer leaves that of deleted clients alone', async () => {
  const leadId = await addLead()
  const { history } = await server.storedLead(leadId)
  const root = rootOf(agent, leadId)

  await deleteHistoryItem(root, leadId, 'first')
  const pendingUndo = { type: 'history_delete' as const, leadId, entryId: 'first' }
  expect(root.setPendingUndo).toHaveBeenCalledWith(pendingUndo)
  expect((await server.storedLead(leadId)).history[0].deleted).toBe(true)
  await undoLastAction({ ...root, pendingUndo })
  expect((await server.storedLead(leadId)).history).toEqual([{ ...history[0], deleted: false }, history[1]])

  const other = { ...rootOf(agent, leadId), pendingUndo: { type: 'bulk_delete' as const, ids: ['kowalski'] } }
  await deleteHistoryItem(other, leadId, 'first')
  expect(other.setPendingUndo).not.toHaveBeenCalled()
})

test('an entry that was deleted meanwhile is not edited, and the window stays', async () => {
  const leadId = await addLead()
  const root = rootOf(agent, leadId)
  await handleDeleteHistoryItem(root, leadId, 'first')

  await saveEditedHistoryNote(root, 'Za późno')

  expect((await server.storedLead(leadId)).history[0].content).toBe('first')
  expect(root.setAiToast).toHaveBeenCalledWith({ type: 'error', message: 'Tego wpisu nie ma już w historii klienta.' })
  expect(root.setIsEditNoteModalOpen).not.toHaveBeenCalled()
})

test.each([
  ['masked', false, 'first', false],
  ['revealed', true, 'Notatka: Od szefa', true],
])('a manager on a %s lead', async (_, revealedToManager, content, deleted) => {
  const leadId = await addLead({ revealedToManager })
  const root = rootOf(manager, leadId)

  await saveEditedHistoryNote(root, 'Od szefa')
  await handleDeleteHistoryItem(root, leadId, 'second')

  expect((await server.storedLead(leadId)).history).toMatchObject([{ content }, { deleted }])
})

test('opening a card reads the end of support, and logs the anniversary once a year even from a stale copy', async () => {
  const leadId = await addLead({ supportFinishedUnread: true, activePolicy: { startDate: '2024-09-20' } })
  const root = { ...rootOf(agent, leadId), isAdmin: false, openedLeads: { [leadId]: await server.storedLead(leadId) } }

  for (const day of ['2026-06-01', '2026-09-10', '2026-09-11', '2027-09-10'])
    await noteCardOpened(root, leadId, new Date(day))

  const { history, supportFinishedUnread } = await server.storedLead(leadId)
  expect(history.slice(2).map(({ id }) => id)).toEqual([`ann_auto_2026_${leadId}`, `ann_auto_2027_${leadId}`])
  expect(supportFinishedUnread).toBe(false)
})
