import { useMemo } from 'react'
import { isRealOfficeId, officeIdOf } from '@/core/people/roles'
import { useReading } from '@/office/useReading'
import { db } from '@/platform/database'
import { emptyPrevStats, emptyReportStats, type PrevReportStats, type ReportStats } from '../getReportStats'
import { loadCalls } from '../loadCalls'
import { type ReportPeriod, spansOf } from '../reportPeriods'
import { timedCalls } from './callStats'
import { type ReportFigures, reportFigures } from './reportFigures'

interface Options {
  stats: ReportStats | null
  prevStats: PrevReportStats | null
  period: ReportPeriod
  isTeam: boolean
  user: { email: string; orgId?: string }
}

export interface ReportData {
  figures: ReportFigures
  /** The people whose figures are shown, by e-mail. */
  emails: string[]
  calls: { loading: boolean; hasFailed: boolean; readAgain: () => void }
}

function noStats(period: ReportPeriod): ReportStats {
  const { od, do: end } = spansOf(period).current
  return { ...emptyReportStats(), periodStartMs: od, periodEndMs: end }
}

/** The root's statistics, with the logged calls that they know nothing of. */
export function useReportData({ stats, prevStats, period, isTeam, user }: Options): ReportData {
  const orgId = officeIdOf(user)
  const ownEmail = user.email
  const shownStats = useMemo(() => stats ?? noStats(period), [stats, period])
  const prev = useMemo(() => prevStats ?? emptyPrevStats(), [prevStats])
  const emails = isTeam ? Object.keys(shownStats.agentStats).sort() : [ownEmail]
  const since = Math.min(prev.prevStartMs, shownStats.periodStartMs)
  // A colleague's call is noted in the histories too.
  const callers = isTeam && isRealOfficeId(orgId) ? undefined : emails

  const { report, loading, hasFailed, readAgain } = useReading(
    emails.length > 0 ? `${orgId} ${since} ${shownStats.periodEndMs} ${callers?.join()}` : null,
    async () => timedCalls(await loadCalls(db, { orgId, emails: callers, since })),
  )
  const figures = useMemo(
    () => reportFigures({ stats: shownStats, prev, calls: report ?? null, period, isTeam, ownEmail }),
    [shownStats, prev, report, period, isTeam, ownEmail],
  )
  return { figures, emails, calls: { loading: emails.length > 0 && loading, hasFailed, readAgain } }
}
