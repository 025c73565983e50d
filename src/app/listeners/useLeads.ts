import { useEffect, useState } from 'react'
import type { LeadViewer } from '@/core/leads/leadAccess'
import { useByValue } from '../state/useByValue'
import { rememberViewer } from './openLeadsAhead'
import { type LeadList, noLeadsYet, watchedLeads, watchLeads } from './watchLeads'

/** The live leads of the index, or those in its trash. Without a viewer nothing is asked for. */
export function useLeads(asker: LeadViewer | null, deleted: boolean): LeadList {
  const viewer = useByValue(asker)
  const [list, setList] = useState(() => (viewer && watchedLeads(viewer, deleted)) ?? noLeadsYet)

  useEffect(() => {
    if (!viewer) return
    rememberViewer(viewer)
    return watchLeads(viewer, deleted, setList)
  }, [viewer, deleted])

  return viewer ? list : noLeadsYet
}
