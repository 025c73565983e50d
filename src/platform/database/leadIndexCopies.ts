import type { Data } from '@/core/database/documents'
import { leadIndexCollection, leadsCollection } from '@/core/database/paths'

/** How a lead stands in the index while the server has yet to sum it up. */
export const leadIndexCopies = {
  of: [leadsCollection],
  in: [leadIndexCollection],
  copyOf: (lead: Data): Data => ({ ...lead, deleted: lead.deleted === true, listOrder: '' }),
}
