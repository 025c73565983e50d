import { minutaMs } from '@/core/time/days'
import { leadVisibility } from '@/core/leads/leadAccess'
import { isCountedClient } from '@/core/leads/leadVocabulary'
import { leadsCollection } from '@/core/paths'
import type { LeadFields } from '@/core/records/lead'
import { localDateKey } from '@/core/time/today'
import { toFullLead } from '@/leads/leadData'
import { db, readLongList } from '@/platform/database'
import { digestLeads } from '@/reports/leadDigest'
import type { Root } from '../root'
import type { useReportState } from '../state/useReportState'

type Deps = Pick<Root, 'activeOrgId' | 'widziCaleBiuro' | 'servedBossUids'> &
  Pick<
    ReturnType<typeof useReportState>,
    | 'reportLoad'
    | 'dataLoading'
    | 'setReportLeads'
    | 'setReportLoad'
    | 'setDataLoading'
    | 'setReportsFailed'
    | 'setReportProgress'
  > & {
    user: { uid: string; email: string }
  }

const freshForMs = 10 * minutaMs

/** Reports need the histories, which the list's copies lack. After a failure the last set stays. */
export async function loadReportLeads(deps: Deps, force = false, now = Date.now()): Promise<void> {
  const { user, activeOrgId: orgId, widziCaleBiuro, servedBossUids, reportLoad } = deps
  const isOfToday = reportLoad !== null && localDateKey(reportLoad.at) === localDateKey(now)
  const isFresh = isOfToday && reportLoad.orgId === orgId && now - reportLoad.at < freshForMs
  if (deps.dataLoading || (isFresh && !force)) return

  deps.setDataLoading(true)
  deps.setReportProgress(0)
  try {
    const visible = leadVisibility({ ...user, orgId, widziCaleBiuro, servedBossUids })
    const stored = await readLongList<LeadFields>(db, [leadsCollection], [visible], deps.setReportProgress)
    const leads = stored.filter(isCountedClient).map(toFullLead)
    await digestLeads(leads)
    deps.setReportLeads(leads)
    deps.setReportLoad({ orgId, at: now })
    deps.setReportsFailed(false)
  } catch (error) {
    console.error('[Reports] Błąd doczytywania danych:', error)
    deps.setReportsFailed(true)
  }
  deps.setDataLoading(false)
}
