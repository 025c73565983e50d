import { addDaysIso, minutaMs } from '@/core/time/days'
import { warsawClock, warsawDate } from '@/core/time/today'
import type { Job } from './job'

/** Names the latest moment at which a timed job was due. A job runs when this differs from that of its last run. */
export function latestSlot({ every, at }: Pick<Job, 'every' | 'at'>, now: Date): string | null {
  if (every) {
    const intervalMs = every.minutes * minutaMs
    return new Date(Math.floor(now.getTime() / intervalMs) * intervalMs).toISOString()
  }
  if (!at) return null

  const times = at.toSorted()
  const passedToday = times.findLast((time) => time <= warsawClock(now))
  return passedToday ? `${warsawDate(now)} ${passedToday}` : `${addDaysIso(warsawDate(now), -1)} ${times.at(-1)}`
}
