import { useMemo } from 'react'
import { loadReportLeads } from '../handlers/reportLeads'
import type { Root } from '../root'
import { useActions } from '../useActions'
import { isInView } from './leadsInView'

/** Whole records of the clients whom the person has in view. */
export function useReportLeads(root: Root) {
  const { reportLeads, reportLoad, activeOrgId, user, isAdmin, isActuallyAdminMode, selectedAgentFilter } = root
  const { actingAs, colleagues } = root
  const { loadReportLeads: load } = useActions(root, { loadReportLeads })
  const { email } = user
  const leads = useMemo(() => {
    const viewpoint = { email, isAdmin, isActuallyAdminMode, selectedAgentFilter, actingAs, colleagues }
    return reportLeads.filter((lead) => isInView(lead, viewpoint))
  }, [reportLeads, email, isAdmin, isActuallyAdminMode, selectedAgentFilter, actingAs, colleagues])
  return { leads, hasLeads: reportLoad?.orgId === activeOrgId, load }
}
