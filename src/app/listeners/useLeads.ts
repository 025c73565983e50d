import { useEffect, useState } from 'react'
import type { LeadViewer } from '@/core/leadAccess'
import type { LoadedLead } from '@/core/records/lead'
import { useByValue } from '../state/useByValue'
import { applyLeadChanges, type ListEntry } from './leadList'
import { listenToLeadIndex } from './listenToLeadIndex'

interface LeadList {
  /** Newest first. A lead that has not changed stays the same object. */
  leads: LoadedLead[]
  /** The last block has come, or the list was refused. */
  isLoaded: boolean
  hasFailed: boolean
}

const nothingYet: LeadList = { leads: [], isLoaded: false, hasFailed: false }

/** The live leads of the index, or those in its trash. Without a viewer nothing is asked for. */
export function useLeads(asker: LeadViewer | null, deleted: boolean): LeadList {
  const viewer = useByValue(asker)
  const [list, setList] = useState(nothingYet)

  useEffect(() => (viewer ? listenToLeads(viewer, deleted, setList) : undefined), [viewer, deleted])

  return viewer ? list : nothingYet
}

function listenToLeads(viewer: LeadViewer, deleted: boolean, onList: (list: LeadList) => void) {
  let entries: ListEntry[] = []
  let last = nothingYet
  return listenToLeadIndex(
    viewer,
    deleted,
    ({ changes, isComplete }) => {
      if (changes.length === 0 && isComplete === last.isLoaded) return
      if (changes.length > 0) entries = applyLeadChanges(entries, changes)
      const leads = changes.length > 0 ? entries.map(({ lead }) => lead) : last.leads
      last = { leads, isLoaded: isComplete, hasFailed: false }
      onList(last)
    },
    ({ code }) => {
      console.warn(
        `[KLIENCI] lista odrzucona przez bazę (biuro: ${viewer.orgId}, całe: ${viewer.widziCaleBiuro}):`,
        code,
      )
      onList({ ...last, isLoaded: true, hasFailed: true })
    },
  )
}
