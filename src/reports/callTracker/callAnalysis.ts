import type { HistoryEntry, Lead } from '@/core/records/lead'
import { minutaMs, msPerDay } from '@/core/time/days'
import { eventsOf } from '../leadDigest'

/** What an AI made of a conversation. */
export interface CallAnalysis {
  nastroj?: string
  /** From 1 to 10. */
  gotowosc?: number
  objekcja?: string
  zobowiazanie?: string
  nastepny_krok?: string
}

const spokenTypes: readonly string[] = ['call', 'note', 'call_note']

const analysisIn = (entry: HistoryEntry) => (entry as HistoryEntry & { ai_analiza?: CallAnalysis | null }).ai_analiza

/** The one noted right beside the call, else the client's newest when it is of the same day. */
export function findCallAnalysis(lead: Lead, callMs: number): CallAnalysis | null {
  const analysed = eventsOf(lead).filter(({ entry }) => spokenTypes.includes(entry.type) && analysisIn(entry))
  const distance = (ms: number) => Math.abs(ms - callMs)
  const beside = analysed.find(({ ms }) => distance(ms) <= 5 * minutaMs)
  const newest = analysed.toSorted((one, other) => other.ms - one.ms).at(0)
  const found = beside ?? (newest && distance(newest.ms) <= msPerDay ? newest : undefined)
  return found ? (analysisIn(found.entry) ?? null) : null
}
