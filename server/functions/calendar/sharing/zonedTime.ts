import { minutaMs, msPerDay } from '@/core/time/days'

function offsetFormat(timeZone: string) {
  return new Intl.DateTimeFormat('en', { timeZone, timeZoneName: 'longOffset' })
}

/** An appointment's hour is Warsaw's, wherever its owner happens to be: reminders and colleagues go by it too. */
export const appointmentZone = 'Europe/Warsaw'

/** `YYYY-MM-DDTHH:MM:SS` as if the wall clock showed UTC: for measuring and adding. */
export function wallMs(local: string): number {
  return Date.parse(`${local}Z`)
}

/**
 * Gives the function that finds the moment at which the zone's clocks show a time. As in iCalendar, a time that comes
 * twice means the first, and one that the change to summer time skips is read by the clock before the change.
 */
export function momentsIn(zone: string): (local: string) => number {
  const format = offsetFormat(zone)

  function offsetAt(moment: number): number {
    const [, sign = '+', hours = 0, minutes = 0] = /GMT([+-])(\d\d):(\d\d)/.exec(format.format(moment)) ?? []
    return (sign === '-' ? -1 : 1) * (Number(hours) * 60 + Number(minutes)) * minutaMs
  }

  return (local) => {
    const wall = wallMs(local)
    const offsets = [offsetAt(wall - msPerDay), offsetAt(wall + msPerDay)]
    return wall - (offsets.find((offset) => offsetAt(wall - offset) === offset) ?? offsets[0])
  }
}
