// Each policy notes when and by whom it was sold. Older ones, which don't, get their note here.
import { withSalesNoted } from '@/core/policies/sales'
import { leadsCollection } from '@/core/paths'
import type { LeadFields } from '@/core/records/lead'
import type { Follower } from '../database/contract'
import { job } from './frame/job'

const noteSales: Follower<LeadFields> = {
  collection: leadsCollection,
  copyFormat: 1,
  complete: ({ after }) => withSalesNoted(after),
}

export default job({ followers: [noteSales] })
