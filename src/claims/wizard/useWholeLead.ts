import { useEffect, useState } from 'react'
import type { Lead } from '@/core/records/lead'
import { fetchFullLead } from '@/leads/leadData'
import { db } from '@/platform/database'

/** The client as he is stored now, or as the screen has him where he cannot be read. Undefined until that is known. */
export function useWholeLead(lead: Lead): Lead | undefined {
  const [opened] = useState(lead)
  const [whole, setWhole] = useState<Lead>()

  useEffect(() => {
    let isWanted = true
    const take = (stored: Lead | null) => void (isWanted && setWhole(stored ?? opened))
    fetchFullLead(db, opened.id).then(take, () => take(null))
    return () => {
      isWanted = false
    }
  }, [opened])

  return whole
}
