import { formerSalesCollection } from '@/core/database/paths'
import { lacksScope } from '@/core/people/delegationRules'
import { isRealOfficeId } from '@/core/people/roles'
import type { FormerSales } from '@/core/records/lead'
import type { ActingAs } from '@/core/records/secretariat'
import type { SessionUser } from '@/core/records/user'
import { where } from '@/platform/database'
import { useList } from '@/ui/useLive'

/** What he, or the adviser he works for, has sold to clients who are a colleague's now. Only figures of sales count it. */
export function useFormerSales({ uid, orgId }: SessionUser, actingAs: ActingAs | null) {
  const isAsked = !actingAs || (isRealOfficeId(orgId) && !lacksScope(actingAs, 'finance'))
  const ofSeller = actingAs ? [ofOffice(orgId), soldBy(actingAs.bossUid)] : [soldBy(uid)]
  return useList<FormerSales>(isAsked ? [formerSalesCollection] : null, ofSeller).records
}

const ofOffice = (orgId = '') => where('orgId', '==', orgId)
const soldBy = (seller: string) => where('seller', '==', seller)
