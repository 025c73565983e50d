import { minutaMs } from '@/core/time/days'
import { leadVisibility } from '@/core/leads/leadAccess'
import { isCountedClient } from '@/core/leads/leadVocabulary'
import { leadsCollection } from '@/core/database/paths'
import type { LeadFields } from '@/core/records/lead'
import { localDateKey } from '@/core/time/today'
import { fetchFullLeads, toFullLead } from '@/leads/leadData'
import { db, readLongList } from '@/platform/database'
import { digestLeads } from '@/reports/leadDigest'
import type { Root } from '../root'
import type { useReportState } from '../state/useReportState'

type Deps = Pick<Root, 'activeOrgId' | 'widziCaleBiuro' | 'servedBossUids' | 'leads' | 'leadsLoaded'> &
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

/**
 * Reports need the histories, which the list's copies lack. While they are fresh only the clients who have changed are
 * read anew: a sale shows at once. After a failure the last set stays.
 */
export async function loadReportLeads(deps: Deps, force = false, now = Date.now()): Promise<void> {
  const { user, activeOrgId: orgId, widziCaleBiuro, servedBossUids, reportLoad } = deps
  const isOfToday = reportLoad !== null && localDateKey(reportLoad.at) === localDateKey(now)
  const isFresh = isOfToday && reportLoad.orgId === orgId && now - reportLoad.wholeAt < freshForMs
  if (deps.dataLoading) return
  if (isFresh && !force) return readChangedLeads(deps, reportLoad, now)

  deps.setDataLoading(true)
  deps.setReportProgress(0)
  try {
    const visible = leadVisibility({ ...user, orgId, widziCaleBiuro, servedBossUids })
    const stored = await readLongList<LeadFields>(db, [leadsCollection], [visible], deps.setReportProgress)
    const leads = stored.filter(isCountedClient).map(toFullLead)
    await digestLeads(leads)
    deps.setReportLeads(leads)
    deps.setReportLoad({ orgId, at: now, wholeAt: now, listed: deps.leadsLoaded ? deps.leads : null })
    deps.setReportsFailed(false)
  } catch (error) {
    console.error('[Reports] Błąd doczytywania danych:', error)
    deps.setReportsFailed(true)
  }
  deps.setDataLoading(false)
}

async function readChangedLeads(deps: Deps, load: NonNullable<Deps['reportLoad']>, now: number): Promise<void> {
  const { leads, leadsLoaded } = deps
  if (!leadsLoaded || leads === load.listed) return
  // A lead that has not changed is still the same object.
  const [before, after] = [new Set(load.listed ?? leads), new Set(leads)]
  const changed = leads.filter((lead) => !before.has(lead)).map(({ id }) => id)
  const replaced = new Set([...changed, ...[...before].filter((lead) => !after.has(lead)).map(({ id }) => id)])
  try {
    const fresh = (await fetchFullLeads(db, changed)).filter(isCountedClient)
    await digestLeads(fresh)
    if (replaced.size > 0) deps.setReportLeads((known) => known.filter(({ id }) => !replaced.has(id)).concat(fresh))
    deps.setReportLoad({ ...load, at: replaced.size > 0 ? now : load.at, listed: leads })
    deps.setReportsFailed(false)
  } catch (error) {
    console.error('[Reports] Błąd doczytywania danych:', error)
    deps.setReportsFailed(true)
  }
}
