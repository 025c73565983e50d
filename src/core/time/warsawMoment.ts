import { minutaMs, msPerDay } from './days'
import { type Moment } from './readTimes'
import { warsawClock, warsawDate, warsawDateInDays, warsawToday } from './today'

const hourMs = 60 * minutaMs
const mostKept = 10_000
/** By the hour: clocks change only at a full one, and to ask for it takes long for a client with many meetings. */
const offsetsKept = new Map<number, number>()

function offsetAt(moment: number): number {
  const hour = Math.floor(moment / hourMs) * hourMs
  const known = offsetsKept.get(hour)
  if (known !== undefined) return known
  const offset = Date.parse(`${warsawDate(hour)}T${warsawClock(hour)}Z`) - hour
  if (offsetsKept.size === mostKept) offsetsKept.clear()
  offsetsKept.set(hour, offset)
  return offset
}

/**
 * When Warsaw's clocks show a wall time, which is given as if it were UTC. Appointments are written by that clock. As in
 * iCalendar, a time that comes twice means the first, and one that the change to summer time skips is read by the clock
 * before the change.
 */
export function warsawMoment(wallTime: number): number {
  const offsets = [offsetAt(wallTime - msPerDay), offsetAt(wallTime + msPerDay)]
  return wallTime - (offsets.find((offset) => offsetAt(wallTime - offset) === offset) ?? offsets[0])
}

/** Today's beginning in Warsaw, or that of a later day. What one may do in a day is counted from it. */
export function warsawMidnight(now: Moment = Date.now(), daysAhead = 0): number {
  const day = daysAhead === 0 ? warsawToday(now) : warsawDateInDays(daysAhead, now)
  return warsawMoment(Date.parse(`${day}T00:00Z`))
}
