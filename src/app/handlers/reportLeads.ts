import { minutaMs } from '@/core/time/days'
import { leadVisibility } from '@/core/leads/leadAccess'
import { isCountedClient } from '@/core/leads/leadVocabulary'
import { recentHistoriesCollection } from '@/core/database/paths'
import type { Stored } from '@/core/database/documents'
import type { LoadedLead, RecentHistory } from '@/core/records/lead'
import { localDateKey } from '@/core/time/today'
import { readByIds } from '@/leads/leadData'
import { db, readLongList } from '@/platform/database'
import { digestLeads } from '@/reports/leadDigest'
import { wholeLeadList } from '../listeners/watchLeads'
import type { Root } from '../root'
import type { useReportState } from '../state/useReportState'

type Deps = Pick<Root, 'activeOrgId' | 'widziCaleBiuro' | 'servedBossUids' | 'leads' | 'leadsLoaded' | 'isOnline'> &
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
 * Reports need what has lately happened with the clients, which the list does not tell. While that is fresh it is read
 * anew only of clients who have changed: a sale shows at once. After a failure the last set stays.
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
    const viewer = { ...user, orgId, widziCaleBiuro, servedBossUids }
    const visible = leadVisibility(viewer)
    const [listed, histories] = await Promise.all([
      deps.isOnline || !deps.leadsLoaded ? wholeLeadList(viewer) : deps.leads,
      readLongList<RecentHistory>(db, [recentHistoriesCollection], [visible], deps.setReportProgress),
    ])
    const leads = withHistories(listed, histories)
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

function withHistories(leads: readonly LoadedLead[], histories: readonly Stored<RecentHistory>[]): LoadedLead[] {
  const byId = new Map(histories.map(({ id, history }) => [id, history]))
  return leads.filter(isCountedClient).map((lead) => ({ ...lead, history: byId.get(lead.id) ?? lead.history }))
}

async function readChangedLeads(deps: Deps, load: NonNullable<Deps['reportLoad']>, now: number): Promise<void> {
  const { leads, leadsLoaded } = deps
  if (!leadsLoaded || leads === load.listed) return
  // A lead that has not changed is still the same object.
  const [before, after] = [new Set(load.listed ?? leads), new Set(leads)]
  const changed = leads.filter((lead) => !before.has(lead))
  const replaced = new Set([...changed, ...[...before].filter((lead) => !after.has(lead))].map(({ id }) => id))
  try {
    const ids = changed.map(({ id }) => id)
    const fresh = withHistories(changed, await readByIds<RecentHistory>(db, [recentHistoriesCollection], ids))
    await digestLeads(fresh)
    if (replaced.size > 0) deps.setReportLeads((known) => known.filter(({ id }) => !replaced.has(id)).concat(fresh))
    deps.setReportLoad({ ...load, at: replaced.size > 0 ? now : load.at, listed: leads })
    deps.setReportsFailed(false)
  } catch (error) {
    console.error('[Reports] Błąd doczytywania danych:', error)
    deps.setReportsFailed(true)
  }
}
