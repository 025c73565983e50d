import { defaultListFilters } from '@/leads/list/listFilters'
import { useValues } from './useValues'

export function useListState() {
  return useValues({
    ...defaultListFilters,
    /** The ids of the ticked leads. */
    selectedLeadsForExport: [] as string[],
  })
}
