import { useEffect, useState } from 'react'
import type { LeadGieldy } from '@/core/records/exchange'
import { subscribeMarketLeads } from './hubService'

interface Offers {
  leads: readonly LeadGieldy[]
  error: string | null
  loading: boolean
}

/** What is on offer now. After a failure the last list stays. */
export function useMarketLeads(isWanted = true): Offers {
  const [offers, setOffers] = useState<Offers>({ leads: [], error: null, loading: true })
  useEffect(() => {
    if (!isWanted) return
    return subscribeMarketLeads((leads, error) => setOffers({ leads, error, loading: false }))
  }, [isWanted])
  return offers
}
