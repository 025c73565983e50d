import { useMemo } from 'react'
import type { Stored } from '@/core/database/documents'
import { allowsScope, filterLeadsForSecretariat } from '@/core/people/delegationRules'
import type { GlobalEvent } from '@/core/records/calendar'
import type { LoadedLead } from '@/core/records/lead'
import type { Delegation } from '@/core/records/secretariat'
import { buildSecretariatQueue } from '@/secretariat/workQueue'

/** What an assistant works on: for the counter in the menu and for her workspace, both of which walk every lead. */
export function useSecretariatQueue(
  leads: readonly LoadedLead[],
  globalEvents: readonly Stored<GlobalEvent>[],
  delegations: readonly Delegation[],
  now: Date,
) {
  const servedBosses = useMemo(
    () => delegations.filter((delegation) => allowsScope(delegation, 'calendar')),
    [delegations],
  )
  const servedLeads = useMemo(
    () => (servedBosses.length > 0 ? filterLeadsForSecretariat(leads, servedBosses) : []),
    [leads, servedBosses],
  )
  const secretariatQueue = useMemo(
    () => buildSecretariatQueue(servedLeads, servedBosses.length > 0 ? globalEvents : [], servedBosses, now),
    [servedLeads, globalEvents, servedBosses, now],
  )
  return { servedBosses, servedLeads, secretariatQueue }
}
