import type { Stored } from '@/core/database/documents'
import { searched, searchTest } from '@/ui/nameSearch'
import type { OfficeDocument } from '@/core/records/office'
import { documentChaseState } from '@/secretariat/officeDocuments'

export type DocumentFilter = 'open' | 'signed' | 'rejected' | 'all'

export function passesFilter({ status }: Pick<OfficeDocument, 'status'>, filter: DocumentFilter): boolean {
  if (filter === 'all') return true
  return filter === 'open' ? status === 'draft' || status === 'sent' : status === filter
}

/** Those of which the client is to be reminded come first, then whatever else is with a client, then drafts. */
export function shownDocuments(
  documents: readonly Stored<OfficeDocument>[],
  filter: DocumentFilter,
  search: string,
  now = Date.now(),
): Stored<OfficeDocument>[] {
  const isFound = searchTest(search)
  const groupOf = (document: OfficeDocument) => {
    if (documentChaseState(document, now)?.doPonaglenia) return 0
    return { sent: 1, draft: 2, signed: 3, rejected: 3 }[document.status]
  }
  const daysOf = (document: OfficeDocument) => documentChaseState(document, now)?.dni ?? 0
  return documents
    .filter((document) => passesFilter(document, filter))
    .filter(({ title, leadName, ownerName }) => isFound(searched([title, leadName, ownerName])))
    .toSorted((a, b) => groupOf(a) - groupOf(b) || daysOf(b) - daysOf(a) || (a.createdAt > b.createdAt ? -1 : 1))
}
