import { msPerDay } from '@/core/time/days'
import { readStored, removeStored, writeStored } from '@/platform/deviceStore'

const timeKey = 'kelvo_login_timestamp'
const dateKey = 'kelvo_login_date'
/** The day on which the server was last told of this session, by whichever tab. */
export const loggedDayKey = 'kelvo_logged_day'
const longestSessionMs = 7 * msPerDay

/** A start that the device already holds stays. */
export function markSessionStart(now = new Date()): void {
  if (readStored(timeKey)) return
  writeStored(timeKey, String(now.getTime()))
  writeStored(dateKey, now.toLocaleDateString('pl-PL'))
}

export function forgetSessionStart(): void {
  removeStored(timeKey)
  removeStored(dateKey)
  removeStored(loggedDayKey)
}

export function hasSessionStart(): boolean {
  return readStored(dateKey) !== null
}

export function isSessionOverdue(now = Date.now()): boolean {
  return !hasSessionStart() || now - Number(readStored(timeKey)) > longestSessionMs
}
