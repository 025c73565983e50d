import type { LoadedLead } from '@/core/records/lead'
import type { ReportPeriod } from '@/reports/reportPeriods'
import { useValues } from './useValues'

export function useReportState() {
  return useValues({
    reportPeriod: 'this_month' as ReportPeriod,
    /** Unmasked, with what reports read of their histories: `server/jobs/recentHistories` keeps it. */
    reportLeads: [] as LoadedLead[],
    /** `wholeAt` is when all were read; `listed` the live list at that time, null where it had not come yet. */
    reportLoad: null as {
      orgId: string
      at: number
      wholeAt: number
      listed: readonly LoadedLead[] | null
    } | null,
    dataLoading: false,
    /** The last attempt to read them. */
    reportsFailed: false,
    /** How many have come so far. */
    reportProgress: 0,
  })
}
