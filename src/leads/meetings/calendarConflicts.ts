import { type BlockCollision, znajdzKolizjeBlokad } from '@/core/time/calendarBlocks'
import { toLowerTrimmed } from '@/core/emails'
import type { CalendarItem } from '@/core/records/calendar'
import type { UserProfile } from '@/core/records/user'
import type { EntryDays } from './calendarSeries'
import type { QuickCalendarForm } from '../emptyForms'

export type Invitable = Pick<UserProfile, 'email' | 'name' | 'kalendarzBlokady'>

/** Whether another open item of the person starts in the very same minute. */
export function checkConflicts(
  items: readonly CalendarItem[],
  email: string,
  { date, time }: { date: string; time: string },
  ownId?: string | null,
): boolean {
  if (!time) return false
  return items.some(
    (item) =>
      item.date === date &&
      item.time === time &&
      !item.completed &&
      !(ownId && [item.id, item.meetingId].includes(ownId)) &&
      toLowerTrimmed(item.user) === toLowerTrimmed(email),
  )
}

/** The invited people who take no invitations at the entry's hours on one of these days. */
export function konfliktyBlokadWTerminie(
  people: readonly Invitable[],
  { participants, time, endTime }: Pick<QuickCalendarForm, 'participants' | 'time' | 'endTime'>,
  days: readonly EntryDays[],
): BlockCollision[] {
  const terminy = days.map(({ date, endDate }) =>
    endDate ? { data: date, dataKoniec: endDate } : { data: date, godzina: time, godzinaKoniec: endTime },
  )
  return znajdzKolizjeBlokad({ uzytkownicy: people, emaile: participants, terminy })
}
