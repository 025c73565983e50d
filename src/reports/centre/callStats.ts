import { toLowerTrimmed } from '@/core/contact/emails'
import type { CallEvent } from '@/core/records/lead'
import { weekdayName } from '@/core/time/formatDates'
import { odczytajCzasMs } from '@/core/time/readTimes'
import type { PrevReportStats, ReportStats } from '../getReportStats'
import type { Span } from '../reportPeriods'
import { policzTelefony, procentDo100 } from '../statistics'

export interface AgentCalls {
  total: number
  odebral: number
  nieodebral: number
}

/** An hour of a weekday at which clients picked up. */
export interface CallWindow {
  /** 0 is Sunday. */
  weekday: number
  day: string
  hour: number
  rate: number
  total: number
}

export interface ReportCallStats extends AgentCalls {
  oddzwoni: number
  /** Answered calls in percent. */
  kontaktowalnosc: number
  /** How many attempts a client took to answer; a dash when nobody did. */
  avgProby: string
  bestWindows: CallWindow[]
  /** By e-mail in small letters. */
  perAgent: Record<string, AgentCalls | undefined>
  uniqueLeads: number
}

export interface TimedCall extends CallEvent {
  ms: number
}

export function timedCalls(events: readonly CallEvent[]): TimedCall[] {
  return events.flatMap((event) => {
    const ms = odczytajCzasMs(event.timestamp)
    return ms === null ? [] : { ...event, ms }
  })
}

export function callsWithin(calls: readonly TimedCall[], { od, do: end }: Span): TimedCall[] {
  return calls.filter(({ ms }) => ms >= od && ms <= end)
}

const countOf = (calls: readonly TimedCall[], result: CallEvent['wynik']) =>
  calls.filter(({ wynik }) => wynik === result).length

function groupedBy<K>(calls: readonly TimedCall[], keyOf: (call: TimedCall) => K): Map<K, TimedCall[]> {
  const groups = new Map<K, TimedCall[]>()
  for (const call of calls) {
    const key = keyOf(call)
    const group = groups.get(key)
    if (group) group.push(call)
    else groups.set(key, [call])
  }
  return groups
}

/** Null when nothing was logged. */
export function callStatsOf(calls: readonly TimedCall[]): ReportCallStats | null {
  if (calls.length === 0) return null
  const odebral = countOf(calls, 'odebral')
  const agents = groupedBy(calls, ({ agentEmail }) => toLowerTrimmed(agentEmail))
  const leads = groupedBy(calls, ({ leadId }) => leadId)
  return {
    total: calls.length,
    odebral,
    nieodebral: countOf(calls, 'nieodebral'),
    oddzwoni: countOf(calls, 'oddzwoni'),
    kontaktowalnosc: procentDo100(odebral, calls.length),
    avgProby: attemptsToAnswer([...leads.values()]),
    bestWindows: bestWindowsOf(calls),
    perAgent: Object.fromEntries(
      [...agents].map(([email, own]) => [
        email,
        { total: own.length, odebral: countOf(own, 'odebral'), nieodebral: countOf(own, 'nieodebral') },
      ]),
    ),
    uniqueLeads: leads.size,
  }
}

function attemptsToAnswer(callsByLead: readonly TimedCall[][]): string {
  const attempts = callsByLead.flatMap((calls) => {
    const inOrder = calls.toSorted((one, other) => one.ms - other.ms)
    return inOrder.findIndex(({ wynik }) => wynik === 'odebral') + 1 || []
  })
  if (attempts.length === 0) return '—'
  return (attempts.reduce((sum, count) => sum + count, 0) / attempts.length).toFixed(1)
}

export const callHours = Array.from({ length: 13 }, (_, place) => place + 8)
const enoughCalls = 3
const shownWindows = 3

function bestWindowsOf(calls: readonly TimedCall[]): CallWindow[] {
  const cells = groupedBy(calls, ({ ms }) => {
    const time = new Date(ms)
    return time.getDay() * 24 + time.getHours()
  })
  return [...cells]
    .filter(([place, cell]) => callHours.includes(place % 24) && cell.length >= enoughCalls)
    .sort(([one], [other]) => one - other)
    .map(([place, cell]) => ({
      weekday: Math.floor(place / 24),
      day: weekdayName(Math.floor(place / 24), 'short'),
      hour: place % 24,
      rate: procentDo100(countOf(cell, 'odebral'), cell.length),
      total: cell.length,
    }))
    .sort((one, other) => other.rate - one.rate)
    .slice(0, shownWindows)
}

export interface DedupedCallCounts {
  perAgent: Record<string, number | undefined>
  team: number
  prevTeam: number
}

/** A call that stands both in the log and in a client's history is one. */
export function countCalls(calls: readonly TimedCall[], stats: ReportStats, prev: PrevReportStats): DedupedCallCounts {
  const people = Object.keys(stats.agentStats)
  const now = policzTelefony(calls, stats.callNotes, people, { od: stats.periodStartMs, do: stats.periodEndMs })
  const before = policzTelefony(calls, prev.callNotes, people, { od: prev.prevStartMs, do: prev.prevEndMs })
  const sumOf = (counts: ReadonlyMap<string, number>) =>
    (stats.isWholeOffice ? [...counts.keys()] : people).reduce((sum, email) => sum + counts.get(email)!, 0)
  return { perAgent: Object.fromEntries(now), team: sumOf(now), prevTeam: sumOf(before) }
}

/** The logged calls of those whose figures these are. */
export function callsInScope(calls: readonly TimedCall[], { agentStats, isWholeOffice }: ReportStats): TimedCall[] {
  return calls.filter(({ agentEmail }) => isWholeOffice || toLowerTrimmed(agentEmail) in agentStats)
}
