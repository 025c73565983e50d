import { buildPeopleDirectory, personLabel } from '@/core/people/people'
import { translate } from '@/core/texts/text'
import { formatRecentTerm } from '@/core/time/formatDates'
import { takenBy } from '@/core/time/takenTime'
import { addMinutesToTime } from '@/core/time/timeOfDay'
import { refusedBooking } from '@/leads/meetings/calendarConflicts'
import type { SecretariatData } from '../useSecretariatData'

/** What to know before an hour is booked. */
export interface Obstacle {
  text: string
  /** It cannot be booked at all. */
  isRefusal: boolean
}

export interface PlannedHour {
  date: string
  time: string
  minutes?: number
}

type Calendars = Pick<SecretariatData, 'bosses' | 'coworkers' | 'takenTime'> & { user: { email: string } }

/** What speaks against an hour in somebody's calendar; null when he is free. */
export function obstacleTo(
  { user, bosses, coworkers, takenTime }: Calendars,
  owner: string,
  { date, time, minutes = 60 }: PlannedHour,
): Obstacle | null {
  if (!date || !time) return null
  const planned = { date, time, endTime: addMinutesToTime(time, minutes) }
  const refusal = refusedBooking(coworkers, user.email, owner, planned)
  if (refusal) return { text: refusal, isRefusal: true }
  if (!takenBy(takenTime, owner, planned)) return null
  const kto = personLabel(owner, buildPeopleDirectory(coworkers, bosses))
  const text = translate('sek.secretariatService.czasZajety', { kto, termin: formatRecentTerm({ date, time }) })
  return { text, isRefusal: false }
}
