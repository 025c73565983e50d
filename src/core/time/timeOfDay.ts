import { numberFormat } from '../texts/intlFormats'
import { intlLocale } from '../texts/text'
import { pad2 } from '../texts/textTools'

type TimeText = string | null | undefined

const minutesInDay = 24 * 60
const lastMinuteOfDay = minutesInDay - 1
const longestOverMidnight = 12 * 60

/** Minutes since midnight of "H:MM" or "HH:MM"; null for anything else. */
export function parseTimeToMinutes(time: TimeText): number | null {
  const match = /^([01]?\d|2[0-3]):([0-5]\d)$/.exec(time?.trim() ?? '')
  return match && Number(match[1]) * 60 + Number(match[2])
}

/** As `parseTimeToMinutes`, and takes "9.30" too. */
export function parsujGodzine(time: TimeText): number | null {
  return parseTimeToMinutes(time?.replace('.', ':'))
}

/** Never refuses: a missing or unreadable part counts as 0. */
export function timeToMinutes(time: TimeText): number {
  const [hours, minutes] = (time ?? '').split(':').map(Number)
  return (hours || 0) * 60 + (minutes || 0)
}

export function minutesToTime(minutes: number): string {
  return `${pad2(Math.floor(minutes / 60))}:${pad2(minutes % 60)}`
}

/** Stays within the day; empty for an invalid time. */
export function addMinutesToTime(time: TimeText, minutes: number): string {
  const start = parseTimeToMinutes(time)
  return start === null ? '' : minutesToTime(Math.min(Math.max(start + minutes, 0), lastMinuteOfDay))
}

/**
 * Null unless both times are valid. An end before the start is the next day's if that makes half a day at most; any other
 * is a slip and gives null, too.
 */
export function timeSpanMinutes(start: TimeText, end: TimeText): number | null {
  const from = parsujGodzine(start)
  const to = parsujGodzine(end)
  if (from === null || to === null || from === to) return null
  if (to > from) return to - from
  const overMidnight = to + minutesInDay - from
  return overMidnight <= longestOverMidnight ? overMidnight : null
}

/** Keeps a meeting's length when its start moves, also over midnight. */
export function shiftEndTime(oldStart: TimeText, newStart: TimeText, end: TimeText): string {
  const length = timeSpanMinutes(oldStart, end)
  const start = parseTimeToMinutes(newStart)
  if (length === null || start === null) return end ?? ''
  const isReadOverMidnight = length <= longestOverMidnight
  return isReadOverMidnight ? minutesToTime((start + length) % minutesInDay) : addMinutesToTime(newStart, length)
}

const inHours = numberFormat({ style: 'unit', unit: 'hour' })
const inMinutes = numberFormat({ style: 'unit', unit: 'minute' })

/** "1 godz. 30 min", in the user's language. */
export function formatDurationPl(minutes: number | null | undefined): string {
  if (!minutes) return ''
  const hours = Math.floor(minutes / 60)
  const rest = minutes % 60
  const locale = intlLocale()
  return [hours && inHours(locale).format(hours), rest && inMinutes(locale).format(rest)].filter(Boolean).join(' ')
}

/** "4:05", or with `padMinutes` "04:05". */
export function formatMinutesSeconds(seconds: number, { padMinutes = false } = {}): string {
  const whole = Math.max(Math.round(seconds), 0)
  const minutes = Math.floor(whole / 60)
  return `${padMinutes ? pad2(minutes) : minutes}:${pad2(whole % 60)}`
}
