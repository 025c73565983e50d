// The selection outlives a move between list and trash, so each action takes only the leads that it is meant for.
import { isListedLead } from '@/core/leads/marketLeads'
import type { Lead } from '@/core/records/lead'
import { exportToExcel } from '@/leads/importExport/exportLeads'
import { archiveLeads, handleBulkDelete, handleBulkRestore } from '@/leads/list/archiveLeads'
import { toggled } from '@/ui/option'
import type { Root } from '../root'
import { mayEndListing } from './leadChanges'
import { registerUndoableAction } from './undo'

function selectedAmong({ selectedLeadsForExport }: Root, leads: readonly Lead[]): string[] {
  const selected = new Set(selectedLeadsForExport)
  return leads.map(({ id }) => id).filter((id) => selected.has(id))
}

/** Clients ticked while somebody else's were in view wait there: nobody archives or exports what he cannot see. */
export function selectedInView(root: Root, isTrash: boolean): string[] {
  return selectedAmong(
    root,
    root.currentLeads.filter(({ deleted }) => deleted === isTrash),
  )
}

export function toggleLeadSelection({ setSelectedLeadsForExport }: Root, leadId: string): void {
  setSelectedLeadsForExport((ids) => toggled(ids, leadId))
}

/** Ticks all that are listed; with some ticked already, it clears. */
export function handleSelectAll(root: Root, listed: readonly Lead[]): void {
  const hasTicked = selectedInView(root, root.view === 'trash').length > 0
  root.setSelectedLeadsForExport(hasTicked ? [] : listed.map(({ id }) => id))
}

export async function handleBulkArchive(root: Root): Promise<void> {
  const ids = selectedInView(root, false)
  const listed = root.leads.find((lead) => isListedLead(lead) && ids.includes(lead.id))
  if (await mayEndListing(root, listed)) await archiveLeads(root, ids)
}

export function exportSelection(root: Root): Promise<void> {
  return exportToExcel({ ...root, selectedLeadsForExport: selectedInView(root, false) })
}

export function restoreSelection(root: Root): Promise<void> {
  return handleBulkRestore({ ...root, selectedLeadsForExport: selectedInView(root, true) })
}

export function askToDeleteSelection(root: Root): void {
  root.setSelectedLeadsForExport(selectedInView(root, true))
  root.setIsBulkDeleteModalOpen(true)
}

export function deleteSelection(root: Root): Promise<void> {
  return handleBulkDelete({ ...root, registerUndoableAction: (action) => registerUndoableAction(root, action) })
}
