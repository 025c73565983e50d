import type { ListFilters } from '@/leads/list/listFilters'
import type { Root } from '../root'

type Setters = { [Name in keyof ListFilters]: (value: ListFilters[Name]) => void }

export function listFiltersOf(root: Root): ListFilters {
  const { viewMode, sortMethod, searchTerm, isDuplicateMode, statusFilter, labelFilter, policyLineFilter } = root
  const { wiekOd, wiekDo, wiekBezDaty } = root
  return {
    viewMode,
    sortMethod,
    searchTerm,
    isDuplicateMode,
    statusFilter,
    labelFilter,
    policyLineFilter,
    wiekOd,
    wiekDo,
    wiekBezDaty,
  }
}

export function changeListFilters(root: Root, changes: Partial<ListFilters>): void {
  const setters: Setters = {
    viewMode: root.setViewMode,
    sortMethod: root.setSortMethod,
    searchTerm: root.setSearchTerm,
    isDuplicateMode: root.setIsDuplicateMode,
    statusFilter: root.setStatusFilter,
    labelFilter: root.setLabelFilter,
    policyLineFilter: root.setPolicyLineFilter,
    wiekOd: root.setWiekOd,
    wiekDo: root.setWiekDo,
    wiekBezDaty: root.setWiekBezDaty,
  }
  function apply<Name extends keyof ListFilters>(name: Name): void {
    const value: ListFilters[Name] | undefined = changes[name]
    if (value !== undefined) setters[name](value)
  }
  for (const name of Object.keys(changes)) apply(name as keyof ListFilters)
}
