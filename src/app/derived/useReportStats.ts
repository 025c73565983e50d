import { useMemo } from 'react'
import { toLowerTrimmed } from '@/core/contact/emails'
import { getSoldCategories } from '@/core/policies/policyCategories'
import type { LoadedLead } from '@/core/records/lead'
import { getPrevStats, getReportStats } from '@/reports/getReportStats'
import type { Root } from '../root'
import { useByValue } from '../state/useByValue'

/** A fault in one record must not take the other figures along. */
function guarded<Stats>(tag: string, count: () => Stats): Stats | null {
  try {
    return count()
  } catch (error) {
    console.error(tag, error)
    return null
  }
}

/** The figures of the chosen period. Each walks every history, so it is worked out once for each change of its input. */
export function useReportStats(root: Root) {
  const { user, isActuallyAdminMode, selectedAgentFilter, reportPeriod, rowPreferences, maskLead } = root
  const { allUsersDisplayList, reportLeads, reportLoad, formerSales, activeOrgId } = root
  const { email } = user
  const isListed = allUsersDisplayList.some((person) => toLowerTrimmed(person.email) === email)
  const listed = isListed ? allUsersDisplayList : [...allUsersDisplayList, { ...user, id: user.uid }]
  // Whether somebody is online changes by the minute, and no figure with it.
  const people = useByValue(
    listed.map(({ id, email: address, name, isBlocked, blockedAt, rowPreferences: own }) => ({
      ...{ id, name, email: address, isBlocked, blockedAt },
      rowPreferences: toLowerTrimmed(address) === email ? rowPreferences : own,
    })),
  )
  const now = reportLoad?.at

  const scope = useMemo(
    () => ({
      ...{ people, reportPeriod, isActuallyAdminMode, selectedAgentFilter, user: { email }, orgId: activeOrgId },
      ...{ leads: reportLeads, formerSales },
    }),
    [people, reportPeriod, reportLeads, formerSales, isActuallyAdminMode, selectedAgentFilter, email, activeOrgId],
  )
  const stats = useMemo(() => {
    const nameOf = (lead: unknown) => maskLead(lead as LoadedLead).name ?? ''
    return guarded('[ReportsView] getReportStats crash:', () =>
      getReportStats({ ...scope, rowPreferences, nameOf }, now),
    )
  }, [scope, rowPreferences, maskLead, now])
  const prevStats = useMemo(
    () => guarded('[ReportsView] getPrevStats crash:', () => getPrevStats(scope, now)),
    [scope, now],
  )
  const soldByAgent = useMemo(
    () =>
      Object.fromEntries(
        people.map((person) => [toLowerTrimmed(person.email), getSoldCategories(person.rowPreferences)]),
      ),
    [people],
  )
  return { stats, prevStats, soldByAgent, people }
}
