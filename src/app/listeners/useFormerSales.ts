import { formerSalesCollection } from '@/core/paths'
import { isRealOfficeId } from '@/core/people/roles'
import type { FormerSales } from '@/core/records/lead'
import { where } from '@/platform/database'
import { useList } from '@/ui/useLive'

/** What somebody has sold to clients who are a colleague's now. His figures count it, and no list shows it. */
export function useFormerSales(orgId: string | undefined, seller: string) {
  const ofSeller = [where('orgId', '==', orgId ?? ''), where('seller', '==', seller)]
  return useList<FormerSales>(isRealOfficeId(orgId) ? [formerSalesCollection] : null, ofSeller).records
}
