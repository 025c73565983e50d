// Clients whom somebody has deleted for good are stored still, only hidden: a backup from before brings them back.
import { arrayUnion, documentIdIn, where } from '@/core/database/documents'
import { makeHistoryEntry } from '@/core/leads/leadHistory'
import { complaintStatus, refundedStatus } from '@/core/leads/marketLeads'
import { leadPath, leadsCollection } from '@/core/database/paths'
import type { LeadFields } from '@/core/records/lead'
import type { CollectionRules } from '../../../access/rulesFor'
import type { Documents } from '../../../database/contract'
import type { Returning } from './returning'

/** The ids of those who were not yet deleted when the backup was made. */
export async function deletedSince(
  documents: Documents,
  { collection }: CollectionRules,
  records: readonly Returning[],
): Promise<string[]> {
  if (collection !== leadsCollection) return []
  const shown = records.filter(([, { isSystemHidden }]) => !isSystemHidden).map(([path]) => path.at(-1)!)
  const isHidden = [where('deleted', '==', true), where('isSystemHidden', '==', true)]
  const leads = await documents.list<LeadFields>([leadsCollection], [documentIdIn(shown), ...isHidden])
  return leads.filter(wasDeleted).map(({ id }) => id)
}

/** Contacts in a complaint are hidden too, and stay so. */
function wasDeleted({ deleted, isSystemHidden, systemHiddenAt, gdprAnonymizedAt, status }: LeadFields): boolean {
  const isHidden = !!deleted && !!isSystemHidden && !!systemHiddenAt
  return isHidden && !gdprAnonymizedAt && status !== complaintStatus && status !== refundedStatus
}

/** As his agent would undo the deletion. What was still to be done for him returns with him. */
export function undelete(documents: Documents, id: string, author: string): Promise<void> {
  return documents.transaction(async (tx) => {
    const lead = await tx.find<LeadFields>(leadPath(id))
    if (!lead || !wasDeleted(lead)) return
    const entry = makeHistoryEntry('system', '↩️ Przywrócono z kopii zapasowej.', author)
    tx.update(leadPath(id), { deleted: false, isSystemHidden: false, history: arrayUnion(entry) })
  })
}
