import { useEffect, useState } from 'react'
import type { Lead } from '@/core/records/lead'
import { fetchFullLead } from '@/leads/leadData'
import { db } from '@/platform/database'

interface WholeLead {
  /** Undefined until it has been read. */
  whole: Lead | undefined
  hasFailed: boolean
  retry: () => void
}

/** The client as he is stored now. A list's copy lacks his policies, so nothing may be judged by it. */
export function useWholeLead(lead: Lead): WholeLead {
  const [attempt, setAttempt] = useState(1)
  const [read, setRead] = useState<{ attempt: number; whole?: Lead }>()
  const [opened] = useState(lead)

  useEffect(() => {
    let isWanted = true
    const take = (whole?: Lead) => void (isWanted && setRead({ attempt, whole }))
    fetchFullLead(db, opened.id).then(
      (stored) => take(stored ?? opened),
      () => take(opened._fromIndex ? undefined : opened),
    )
    return () => {
      isWanted = false
    }
  }, [opened, attempt])

  return {
    whole: read?.whole,
    hasFailed: read?.attempt === attempt && !read.whole,
    retry: () => setAttempt(attempt + 1),
  }
}
