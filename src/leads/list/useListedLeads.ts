// Each value here walks every lead. They are memoised by hand, so that a key in the search only filters.
import { useDeferredValue, useEffect, useMemo } from 'react'
import type { LoadedLead } from '@/core/records/lead'
import { filterLeads, type ListSetting } from './filterLeads'
import { prepareSearch } from './leadSearch'
import type { ListFilters } from './listFilters'
import { sortLeads } from './sortLeads'

const quietMs = 150

/** The leads as the list shows them. `chosen` must stay the same object while its values do. */
export function useListedLeads(leads: readonly LoadedLead[], chosen: ListFilters, setting: ListSetting, now: Date) {
  const { isTrash, expandedLeadId, email, adviserOf, apkUst } = setting
  // A key shows at once and the rows follow. Not with a card open: the list is about to scroll to its final place.
  const deferred = useDeferredValue(chosen)
  const filters = expandedLeadId ? chosen : deferred
  const { sortMethod } = filters
  const sorted = useMemo(() => sortLeads(leads, sortMethod, now), [leads, sortMethod, now])

  useEffect(() => {
    const timer = setTimeout(prepareSearch, quietMs, leads)
    return () => clearTimeout(timer)
  }, [leads])

  return useMemo(
    () => filterLeads(sorted, filters, { isTrash, expandedLeadId, email, adviserOf, apkUst }, now),
    [sorted, filters, isTrash, expandedLeadId, email, adviserOf, apkUst, now],
  )
}
