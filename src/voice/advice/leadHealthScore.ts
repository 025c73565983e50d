// How warm a lead is, from 0 to 10, read from the words and dates of its history. No AI takes part.
import { lastContactTime, newestEntryTime, toHistoryArray, wholeDaysSince } from '@/core/leads/leadHistory'
import type { Lead } from '@/core/records/lead'

type Behaviour = 'unanswered' | 'postponed' | 'rescheduled' | 'offerByEmail' | 'callback'
export type BehaviourPhrases = Record<Behaviour, readonly string[]>
type BehaviourCounts = Record<Behaviour, number>
export type HealthBand = 'hot' | 'warm' | 'cold'

interface ContactTimes {
  daysSinceFirst: number
  daysSinceLast: number
  totalContacts: number
}

export interface LeadHealth extends ContactTimes {
  score: number
  lastDate: number | null
}

/** The days of silence of a lead without a dated entry. */
const neverContacted = 999

const phrases: BehaviourPhrases = {
  unanswered: ['nie odebrał', 'brak odpowiedzi', 'niedostępny', 'nie odbiera'],
  postponed: ['odłożył', 'za miesiąc', 'nie teraz', 'przełożył'],
  rescheduled: ['przesunięt', 'zmienił termin', 'inny termin'],
  offerByEmail: ['wyślij email', 'na email', 'mailem proszę'],
  callback: ['oddzwoni', 'zadzwoni do mnie', 'zadzwonię sam', 'sam się ozwie'],
}

export function leadHealthScore(
  lead: Pick<Lead, 'history' | 'lastContactAt' | 'status'>,
  now = new Date(),
): LeadHealth {
  const history = toHistoryArray(lead.history)
  const text = history.map(({ content }) => content?.toLowerCase() ?? '').join(' ')
  const counts = countBehaviour(phrases, (group) => group.reduce((sum, one) => sum + text.split(one).length - 1, 0))
  const moments = history.map(({ date }) => Date.parse(date)).filter(Number.isFinite)
  const lastDate = lastContactTime(lead) ?? newestEntryTime(history)
  const times = {
    daysSinceFirst: wholeDaysSince(moments.length > 0 ? Math.min(...moments) : null, now) ?? 0,
    daysSinceLast: wholeDaysSince(lastDate, now) ?? neverContacted,
    totalContacts: history.length,
  }
  return { ...times, lastDate, score: healthScoreOf(counts, times, lead.status) }
}

export function countBehaviour(table: BehaviourPhrases, count: (group: readonly string[]) => number): BehaviourCounts {
  const counts = Object.entries(table).map(([behaviour, group]) => [behaviour, count(group)])
  return Object.fromEntries(counts)
}

/** The portfolio and the briefing look for different phrases, and weigh what they find alike. */
export function healthScoreOf(counts: BehaviourCounts, times: ContactTimes, status?: string): number {
  const changes = [
    -2 * Math.min(counts.unanswered, 2),
    -Math.min(counts.postponed, 2),
    -Math.min(counts.rescheduled, 2),
    counts.offerByEmail > 0 ? -1 : 0,
    counts.callback > 0 ? 3 : 0,
    status === 'Umówiony' || status === 'Spotkanie odbyte' ? 1 : 0,
    times.daysSinceFirst > 30 && times.totalContacts < 3 ? -2 : 0,
    times.daysSinceLast > 14 ? -1 : 0,
  ]
  const score = changes.reduce((sum, change) => sum + change, 5)
  return Math.min(Math.max(score, 0), 10)
}

export function healthBand(score: number): HealthBand {
  if (score >= 7) return 'hot'
  return score >= 4 ? 'warm' : 'cold'
}
