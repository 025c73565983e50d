import { minutaMs } from '@/core/time/days'
import { leadVisibility } from '@/core/leads/leadAccess'
import { leadsCollection } from '@/core/paths'
import type { LeadFields } from '@/core/records/lead'
import { toFullLead } from '@/leads/leadData'
import { db, readList } from '@/platform/database'
import type { Root } from '../root'
import type { useReportState } from '../state/useReportState'

type Deps = Pick<Root, 'activeOrgId' | 'widziCaleBiuro' | 'servedBossUids'> &
  Omit<ReturnType<typeof useReportState>, 'reportLeads' | 'dataLoading' | 'reportsFailed'> & {
    user: { uid: string; email: string }
  }

const freshForMs = 10 * minutaMs

/** Reports need the histories, which the list's copies lack. After a failure the last set stays. */
export async function loadReportLeads(deps: Deps, force = false, now = Date.now()): Promise<void> {
  const { user, activeOrgId: orgId, widziCaleBiuro, servedBossUids, reportLoad } = deps
  if (!force && reportLoad?.orgId === orgId && now - reportLoad.at < freshForMs) return

  deps.setDataLoading(true)
  try {
    const visible = leadVisibility({ ...user, orgId, widziCaleBiuro, servedBossUids })
    const leads = await readList<LeadFields>(db, [leadsCollection], [visible])
    deps.setReportLeads(leads.filter((lead) => !lead.deleted && !lead.isSystemHidden).map(toFullLead))
    deps.setReportLoad({ orgId, at: now })
    deps.setReportsFailed(false)
  } catch (error) {
    console.error('[Reports] Błąd doczytywania danych:', error)
    deps.setReportsFailed(true)
  }
  deps.setDataLoading(false)
}
