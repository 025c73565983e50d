import { addDaysIso, minutaMs } from '@/core/time/days'
import { formatTimeWarsaw } from '@/core/time/formatDates'
import { warsawToday } from '@/core/time/today'
import { nextWorkingDayIso } from '@/core/time/workingDays'

/** Days and hours as the sample office lives them: in Warsaw, whatever the server's zone. */
export interface OfficeClock {
  now: Date
  today: string
  /** The day so many days from today. A day off gives way to the nearest working day further from today. */
  workday(offset: number): string
  /** The ISO time of so many minutes after midnight on that day. */
  moment(day: string, minutes: number): string
}

export function officeClock(now: Date): OfficeClock {
  const today = warsawToday(now)
  const midnights = new Map<string, number>()

  function workday(offset: number): string {
    const day = addDaysIso(today, offset)
    return offset === 0 || nextWorkingDayIso(day) === day ? day : workday(offset + Math.sign(offset))
  }

  function moment(day: string, minutes: number): string {
    if (!midnights.has(day)) {
      const hoursAhead = Number.parseInt(formatTimeWarsaw(`${day}T12:00Z`)) - 12
      midnights.set(day, Date.parse(day) - hoursAhead * 60 * minutaMs)
    }
    return new Date(midnights.get(day)! + minutes * minutaMs).toISOString()
  }

  return { now, today, workday, moment }
}
