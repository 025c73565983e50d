import { msPerDay } from './days'
import { warsawClock, warsawDate } from './today'

/**
 * When Warsaw's clocks show a wall time, which is given as if it were UTC. Appointments are written by that clock. As in
 * iCalendar, a time that comes twice means the first, and one that the change to summer time skips is read by the clock
 * before the change.
 */
export function warsawMoment(wallTime: number): number {
  const offsetAt = (moment: number) => Date.parse(`${warsawDate(moment)}T${warsawClock(moment)}Z`) - moment
  const offsets = [offsetAt(wallTime - msPerDay), offsetAt(wallTime + msPerDay)]
  return wallTime - (offsets.find((offset) => offsetAt(wallTime - offset) === offset) ?? offsets[0])
}
