import type { PolicyCategoryFilter } from '@/core/policies/policyLines'

export type ViewMode = 'focus' | 'all' | 'no_contact' | 'bez_apk' | 'with_policy' | 'support'
export type SortMethod = 'date_created' | 'next_meeting' | 'last_contact' | 'alphabetical'

/** What the top bar sets. It lasts while the app is open and is never stored. */
export interface ListFilters {
  viewMode: ViewMode
  sortMethod: SortMethod
  searchTerm: string
  /** The search is for a phone number and takes in the trash. */
  isDuplicateMode: boolean
  statusFilter: string[]
  labelFilter: string[]
  policyLineFilter: PolicyCategoryFilter
  wiekOd: string
  wiekDo: string
  wiekBezDaty: boolean
}

export type ChangeFilters = (changes: Partial<ListFilters>) => void

export const defaultListFilters: ListFilters = {
  viewMode: 'focus',
  sortMethod: 'date_created',
  searchTerm: '',
  isDuplicateMode: false,
  statusFilter: [],
  labelFilter: [],
  policyLineFilter: {},
  wiekOd: '',
  wiekDo: '',
  wiekBezDaty: false,
}
