import { toHistoryArray, whatOf } from '@/core/leads/leadHistory'
import { importSource } from '@/core/leads/leadVocabulary'
import type { LeadFields } from '@/core/records/lead'
import { odczytajCzasMs } from '@/core/time/readTimes'
import { localDateKey } from '@/core/time/today'
import { withEachPolicy } from '@/core/policies/policies'
import { boughtPolicies, firstDay } from '@/core/policies/sales'

/**
 * Imports used to take a buyer without a policy for a sale of that moment. He was sold to earlier, nobody knows when, so
 * he counts in no month. A policy that was entered since counts from its first day if that lies before the import; else it
 * may be a true sale, and keeps its date. This stays: such clients come back from old backups.
 */
export function withoutSaleOfImport<T extends LeadFields>(lead: T): T {
  const imported = odczytajCzasMs(lead.createdAt)
  const isOfImport = (time: string | undefined) => odczytajCzasMs(time) === imported
  if (lead.source !== importSource || imported === null || !isOfImport(lead.soldAt)) return lead
  const told = toHistoryArray(lead.history)
    .filter((entry) => entry && !entry.deleted)
    .map((entry) => whatOf(entry))
  if (told.some((what) => what.includes('sold') && !what.includes('auto'))) return lead

  const changed = withEachPolicy(lead, (policy) => {
    const day = isOfImport(policy.soldAt) ? firstDay(policy) : ''
    return day && day < localDateKey(imported) ? { ...policy, soldAt: day } : policy
  })
  return boughtPolicies(changed).some(({ soldAt }) => isOfImport(soldAt)) ? lead : { ...changed, soldAt: '' }
}
