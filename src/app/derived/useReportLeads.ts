import { useMemo } from 'react'
import { loadReportLeads } from '../handlers/reportLeads'
import type { Root } from '../root'
import { useActions } from '../useActions'
import { isInView } from './leadsInView'

/**
 * The clients whom the person has in view, with what reports read of their histories. Reports are her own, for whomever she
 * works elsewhere.
 */
export function useReportLeads(root: Root) {
  const { reportLeads, reportLoad, activeOrgId, user, isAdmin, isActuallyAdminMode, selectedAgentFilter } = root
  const { colleagues } = root
  const { loadReportLeads: load } = useActions(root, { loadReportLeads })
  const { email, orgId } = user
  const leads = useMemo(() => {
    const viewpoint = { email, orgId, isAdmin, isActuallyAdminMode, selectedAgentFilter, actingAs: null, colleagues }
    return reportLeads.filter((lead) => isInView(lead, viewpoint))
  }, [reportLeads, email, orgId, isAdmin, isActuallyAdminMode, selectedAgentFilter, colleagues])
  return { leads, hasLeads: reportLoad?.orgId === activeOrgId, load }
}
