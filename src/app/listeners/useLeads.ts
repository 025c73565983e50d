import { useEffect, useState } from 'react'
import type { LeadViewer } from '@/core/leads/leadAccess'
import { useByValue } from '../state/useByValue'
import { rememberViewer } from './openLeadsAhead'
import { type LeadList, noLeadsYet, watchedLeads, watchLeads } from './watchLeads'

/**
 * The live leads of the index, or those in its trash. Without a viewer nothing is asked for. When he may see others than
 * before, the former ones stay until those have come, and `isOfFormer` says so.
 */
export function useLeads(asker: LeadViewer | null, deleted: boolean): LeadList & { isOfFormer: boolean } {
  const viewer = useByValue(asker)
  const [{ list, of }, setList] = useState(() => ({
    list: (viewer && watchedLeads(viewer, deleted)) ?? noLeadsYet,
    of: viewer,
  }))

  useEffect(() => {
    if (!viewer) return
    rememberViewer(viewer)
    return watchLeads(viewer, deleted, (list) =>
      setList((old) => (old.list === list && old.of === viewer ? old : { list, of: viewer })),
    )
  }, [viewer, deleted])

  return { ...(viewer ? list : noLeadsYet), isOfFormer: of !== viewer }
}
