import { formerSalesCollection } from '@/core/database/paths'
import { soldAtExchange } from '@/core/leads/marketLeads'
import { lacksScope } from '@/core/people/delegationRules'
import { isRealOfficeId } from '@/core/people/roles'
import type { FormerSales } from '@/core/records/lead'
import type { ActingAs } from '@/core/records/secretariat'
import type { SessionUser } from '@/core/records/user'
import { anyOf, where } from '@/platform/database'
import { useList } from '@/ui/useLive'

/**
 * What he, or the adviser he works for, has sold to clients who are a colleague's now; for a manager also what his people
 * have sold to those whom the exchange has taken. Only figures of sales count it.
 */
export function useFormerSales({ uid, orgId = '' }: SessionUser, actingAs: ActingAs | null, widziCaleBiuro: boolean) {
  const isAsked = !actingAs || (isRealOfficeId(orgId) && !lacksScope(actingAs, 'finance'))
  const own = widziCaleBiuro && isRealOfficeId(orgId) ? anyOf(soldBy(uid), soldAtExchange(orgId)) : soldBy(uid)
  const asked = actingAs ? [ofOffice(orgId), soldBy(actingAs.bossUid)] : [own]
  return useList<FormerSales>(isAsked ? [formerSalesCollection] : null, asked).records
}

const ofOffice = (orgId: string) => where('orgId', '==', orgId)
const soldBy = (seller: string) => where('seller', '==', seller)
