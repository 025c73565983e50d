import { leadIndexCollection, leadsCollection, recentHistoriesCollection } from '@/core/database/paths'
import { toHistoryArray } from '@/core/leads/leadHistory'
import type { LightCopies } from './types'

/** How a lead stands in the server's copies while those have yet to be renewed. */
export const leadCopies: readonly LightCopies[] = [
  {
    of: [leadsCollection],
    in: [leadIndexCollection],
    copyOf: (lead) => ({ ...lead, deleted: lead.deleted === true, listOrder: '' }),
  },
  {
    of: [leadsCollection],
    in: [recentHistoriesCollection],
    copyOf: (lead) => ({ ...lead, history: toHistoryArray(lead.history) }),
  },
]
