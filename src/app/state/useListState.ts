import { useValues } from './useValues'

export function useListState() {
  return useValues({
    /** The ids of the ticked leads. */
    selectedLeadsForExport: [] as string[],
  })
}
