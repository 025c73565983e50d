import type { LoadedLead } from '@/core/records/lead'
import { useValues } from './useValues'

export function useReportState() {
  return useValues({
    /** Whole and unmasked, as `loadReportLeads` read them. They are not live. */
    reportLeads: [] as LoadedLead[],
    reportLoad: null as { orgId: string; at: number } | null,
    dataLoading: false,
    /** The last attempt to read them. */
    reportsFailed: false,
  })
}
