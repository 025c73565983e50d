import type { LoadedLead } from '@/core/records/lead'
import type { ReportPeriod } from '@/reports/reportPeriods'
import { useValues } from './useValues'

export function useReportState() {
  return useValues({
    reportPeriod: 'this_month' as ReportPeriod,
    /** Whole and unmasked, as `loadReportLeads` read them. They are not live. */
    reportLeads: [] as LoadedLead[],
    reportLoad: null as { orgId: string; at: number } | null,
    dataLoading: false,
    /** The last attempt to read them. */
    reportsFailed: false,
    /** How many have come so far. */
    reportProgress: 0,
  })
}
