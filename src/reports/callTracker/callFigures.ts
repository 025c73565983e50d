import type { Stored } from '@/core/database/documents'
import type { CallEvent, Lead } from '@/core/records/lead'
import { poczatekDnia, poczatekTygodnia, zakresMiesiaca } from '@/core/time/periods'
import { callHours, type TimedCall } from '../centre/callStats'
import { procentZaokraglony } from '../statistics'

export type TrackedCall = Stored<TimedCall>

export type CallTrackerPeriod = 'today' | 'week' | 'month' | 'all'

/** From when on; 0 for everything. */
export function periodStart(period: CallTrackerPeriod, now = Date.now()): number {
  if (period === 'today') return poczatekDnia(now)
  if (period === 'week') return poczatekTygodnia(now)
  return period === 'month' ? zakresMiesiaca(now).od : 0
}

/** `day` is a weekday, 0 for Sunday; null keeps them all. */
export function filterByTime<T extends { ms: number }>(
  items: readonly T[],
  period: CallTrackerPeriod,
  day: number | null,
  now = Date.now(),
): T[] {
  const since = periodStart(period, now)
  return items.filter(({ ms }) => ms >= since && (day === null || new Date(ms).getDay() === day))
}

export interface CallStats {
  total: number
  odebral: number
  nieodebral: number
  oddzwoni: number
  rate: number
  uniqueLeads: number
}

export function statsOf(calls: readonly CallEvent[]): CallStats {
  const count = (result: CallEvent['wynik']) => calls.filter(({ wynik }) => wynik === result).length
  const odebral = count('odebral')
  return {
    total: calls.length,
    odebral,
    nieodebral: count('nieodebral'),
    oddzwoni: count('oddzwoni'),
    rate: procentZaokraglony(odebral, calls.length),
    uniqueLeads: new Set(calls.map(({ leadId }) => leadId)).size,
  }
}

export interface CallLeadSummary<L = Lead> {
  leadId: string
  lead: L | undefined
  /** The newest first. */
  events: TrackedCall[]
  total: number
  odebral: number
  rate: number
}

/** The clients who were called, the last call first. */
export function callsByLead<L extends Lead>(
  calls: readonly TrackedCall[],
  leads: ReadonlyMap<string, L>,
): CallLeadSummary<L>[] {
  const groups = new Map<string, TrackedCall[]>()
  for (const call of calls.toSorted((one, other) => other.ms - one.ms)) {
    const group = groups.get(call.leadId)
    if (group) group.push(call)
    else groups.set(call.leadId, [call])
  }
  return [...groups].map(([leadId, events]) => {
    const { total, odebral, rate } = statsOf(events)
    return { leadId, lead: leads.get(leadId), events, total, odebral, rate }
  })
}

export interface HeatCell {
  /** 0 is Sunday. */
  day: number
  hour: number
  total: number
  odebral: number
  rate: number
}

const enoughCalls = 2
const shownWindows = 5

/** Every hour of the week at which people call, Sunday first. */
export function callHeatmap(calls: readonly TimedCall[]): HeatCell[] {
  const cells = Array.from({ length: 7 }, (_, day) =>
    callHours.map((hour) => ({ day, hour, total: 0, odebral: 0, rate: 0 })),
  )
  for (const { ms, wynik } of calls) {
    const time = new Date(ms)
    const cell = cells[time.getDay()].find(({ hour }) => hour === time.getHours())
    if (!cell) continue
    cell.total++
    if (wynik === 'odebral') cell.odebral++
  }
  return cells.flat().map((cell) => ({ ...cell, rate: procentZaokraglony(cell.odebral, cell.total) }))
}

export const isTelling = ({ total }: HeatCell) => total >= enoughCalls

export function bestCallWindows(cells: readonly HeatCell[]): HeatCell[] {
  return cells
    .filter(isTelling)
    .sort((one, other) => other.rate - one.rate)
    .slice(0, shownWindows)
}
