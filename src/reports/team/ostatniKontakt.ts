import type { Lead } from '@/core/records/lead'
import { odczytajCzasMs } from '@/core/time/readTimes'
import { eventsOf } from '../leadDigest'

/** When somebody last did anything with the client. What the system notes by itself is no contact. */
export function ostatniKontakt(lead: Pick<Lead, 'history' | 'lastContactAt'>): number | null {
  let newest = -Infinity
  for (const { ms, entry } of eventsOf(lead)) if (entry.type !== 'system' && ms > newest) newest = ms
  return Number.isFinite(newest) ? newest : odczytajCzasMs(lead.lastContactAt)
}
