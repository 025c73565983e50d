// Into the trash, back from it, and out of sight for good. The record itself always stays.
import type { Changes } from '@/core/database/documents'
import { makeHistoryEntry } from '@/core/leads/leadHistory'
import { isLeadId, leadPath } from '@/core/database/paths'
import type { AuditLogEntry } from '@/core/records/auditLogEntry'
import type { HistoryType } from '@/core/records/lead'
import type { OfficeAuthor } from '@/core/records/user'
import { officeIdOf } from '@/core/people/roles'
import { translate } from '@/core/texts/text'
import type { SetToast } from '@/ui/toastMessage'
import { nowIso } from '@/core/time/today'
import { addAuditEntry } from '@/platform/addAuditEntry'
import { arrayUnion, db, updateDocument } from '@/platform/database'
import { bulkOutcome, writeEach } from '../writeEach'

const massDeletionFrom = 5

interface Deps {
  user: OfficeAuthor
  setAiToast: SetToast
  closeLeads: (leadIds: readonly string[]) => void
  setSelectedLeadsForExport: (change: (ids: string[]) => string[]) => void
}

interface ArchiveDeps extends Deps {
  leadToDelete: string | null
  selectedLeadId: string | null
  setLeadToDelete: (leadId: null) => void
  setDeleteModalOpen: (isOpen: boolean) => void
}

export async function handleArchiveLead(deps: ArchiveDeps): Promise<void> {
  const { setAiToast } = deps
  const leadId = deps.leadToDelete ?? deps.selectedLeadId
  if (!leadId) return setAiToast({ type: 'error', message: translate('app.toastDeleteWhoError') })

  setAiToast({ type: 'info', message: translate('app.toastArchiving') })
  try {
    await archive(deps, leadId)
  } catch (error) {
    console.error('Błąd bazy danych przy archiwizacji:', error)
    return setAiToast({ type: 'error', message: translate('app.toastDbRetryError') })
  }
  deps.setDeleteModalOpen(false)
  deps.setLeadToDelete(null)
  letGo(deps, [leadId])
  setAiToast({ type: 'success', message: translate('sek.akcjeKlienta.wKoszu') })
}

function archive({ user }: ArchiveDeps, leadId: string): Promise<void> {
  const now = new Date()
  const entry = makeHistoryEntry('system', 'PRZENIESIONO DO ARCHIWUM (KOSZ)', user.email, now)
  return updateDocument(db, leadPath(leadId), { deleted: true, archivedAt: nowIso(now), history: arrayUnion(entry) })
}

/** Their meetings stay, so that restoring brings the planned work back. */
export async function archiveLeads(deps: Deps, ids: readonly string[]): Promise<void> {
  const changes = { deleted: true, archivedAt: nowIso() }
  const { length } = await changeLeads(deps, ids, changes, 'system', 'ZARCHIWIZOWANO ZBIORCZO (Status zachowany)')
  deps.setAiToast(bulkOutcome(length, ids.length, translate('kosz.zarchiwizowano', { n: length })))
}

/** Without ids it restores the selection. */
export async function handleBulkRestore(
  deps: Deps & { selectedLeadsForExport: readonly string[] },
  given?: readonly string[],
): Promise<void> {
  const ids = given ?? deps.selectedLeadsForExport
  if (ids.length === 0) return
  const text = given ? 'PRZYWRÓCONO Z ARCHIWUM' : 'PRZYWRÓCONO ZBIORCZO Z ARCHIWUM'
  const { length } = await changeLeads(deps, ids, { deleted: false }, 'status', text)
  deps.setAiToast(bulkOutcome(length, ids.length, translate('kosz.przywrocono', { n: length })))
}

interface DeleteDeps extends Deps {
  selectedLeadsForExport: readonly string[]
  setIsBulkDeleteModalOpen: (isOpen: boolean) => void
  registerUndoableAction: (action: { type: 'bulk_delete'; ids: string[] }) => void
}

export async function handleBulkDelete(deps: DeleteDeps): Promise<void> {
  const { selectedLeadsForExport: asked, user } = deps
  if (asked.length === 0) return
  const changes = { isSystemHidden: true, deleted: true, systemHiddenAt: nowIso(), lastActionBy: user.email }
  const text = '💀 TRWAŁE USUNIĘCIE Z ARCHIWUM (Rekord zabezpieczony w magazynie systemowym)'
  const ids = await changeLeads(deps, asked, changes, 'critical', text)

  deps.setAiToast(bulkOutcome(ids.length, asked.length, translate('app.toastCleanedUp')))
  if (ids.length === 0) return
  deps.registerUndoableAction({ type: 'bulk_delete', ids })
  deps.setIsBulkDeleteModalOpen(false)
  void addAuditEntry(db, { ...deletionRecord(ids), orgId: officeIdOf(user) })
}

const deletedIds = 'ID: '
export const deletionActions = ['TRWALE_USUNIECIE', 'MASOWE_USUWANIE'] as const

function deletionRecord(ids: readonly string[]) {
  const list = `${deletedIds}${ids.join(', ')}`
  if (ids.length < massDeletionFrom) {
    return {
      type: 'warning',
      action: 'TRWALE_USUNIECIE',
      details: `Agent trwale usunął rekord(y) z kosza. ${list}`,
    } as const
  }
  const details = `Agent trwale usunął ${ids.length} rekordów z kosza! ${list}`
  return { type: 'critical', action: 'MASOWE_USUWANIE', details } as const
}

/** The ids of the clients of whose deletion an entry of the journal tells. */
export function deletionsIn({ action, details }: AuditLogEntry): string[] {
  if (!deletionActions.some((one) => one === action)) return []
  const [, ids = ''] = String(details).split(deletedIds)
  return [...new Set(ids.split(', '))].filter(isLeadId)
}

/** The leads return to the list, not to the trash. Gives those that did. */
export function undoBulkDelete(deps: Deps, ids: readonly string[]): Promise<string[]> {
  const text = '↩️ Przywrócono po przypadkowym usunięciu (Cofnij).'
  return changeLeads(deps, ids, { deleted: false, isSystemHidden: false }, 'system', text)
}

async function changeLeads(deps: Deps, ids: readonly string[], changes: Changes, type: HistoryType, text: string) {
  const written = await writeEach(ids, (batch, id) =>
    batch.update(leadPath(id), { ...changes, history: arrayUnion(makeHistoryEntry(type, text, deps.user.email)) }),
  )
  letGo(deps, written)
  return written
}

/** A lead that has left the screen is neither ticked nor open any more. */
function letGo({ setSelectedLeadsForExport, closeLeads }: Deps, ids: readonly string[]): void {
  const gone = new Set(ids)
  setSelectedLeadsForExport((selected) => selected.filter((id) => !gone.has(id)))
  closeLeads(ids)
}
