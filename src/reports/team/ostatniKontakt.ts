import { newestEntryTime, toHistoryArray } from '@/core/leads/leadHistory'
import type { Lead } from '@/core/records/lead'
import { odczytajCzasMs } from '@/core/time/readTimes'

/** When somebody last did anything with the client. What the system notes by itself is no contact. */
export function ostatniKontakt(lead: Pick<Lead, 'history' | 'lastContactAt'>): number | null {
  const entries = toHistoryArray(lead.history).filter(({ deleted, type }) => !deleted && type !== 'system')
  return newestEntryTime(entries) ?? odczytajCzasMs(lead.lastContactAt)
}
