import type { DatabaseError } from '@/core/documents'
import { type LeadViewer, leadVisibility } from '@/core/leadAccess'
import { leadIndexCollection } from '@/core/paths'
import type { LeadIndexRecord } from '@/core/records/lead'
import { db, type ListDelivery, listenList, orderBy, type Stop, where } from '@/platform/database'

/** Ordered so that the first block holds the rows that stay at the top when the rest has come. */
export function listenToLeadIndex(
  viewer: LeadViewer,
  deleted: boolean,
  onDelivery: (delivery: ListDelivery<LeadIndexRecord>) => void,
  onError?: (error: DatabaseError) => void,
): Stop {
  const constraints = [where('deleted', '==', deleted), leadVisibility(viewer), orderBy('listOrder', 'desc')]
  return listenList(db, [leadIndexCollection], constraints, onDelivery, onError)
}
