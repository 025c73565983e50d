import { formatTimeWarsaw } from './formatDates'
import { warsawDate } from './today'

/** When Warsaw's clocks show a wall time, which is given as if it were UTC. Appointments are written by that clock. */
export function warsawMoment(wallTime: number): number {
  const offsetAt = (moment: number) => Date.parse(`${warsawDate(moment)}T${formatTimeWarsaw(moment)}Z`) - moment
  // The offset of the first guess may be that from the other side of a clock change.
  return wallTime - offsetAt(wallTime - offsetAt(wallTime))
}
