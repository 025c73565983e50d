// The hours at which somebody takes no appointments from others. His own entries are not held back by them.
import { type BlockCollision, opisBlokady, znajdzKolizjeBlokad } from '@/core/time/calendarBlocks'
import { toLowerTrimmed } from '@/core/contact/emails'
import type { UserProfile } from '@/core/records/user'
import { translate } from '@/core/texts/text'
import type { Taking } from '@/core/time/takenTime'
import type { EntryDays } from './calendarSeries'
import type { QuickCalendarForm } from '../emptyForms'

export type Invitable = Pick<UserProfile, 'email' | 'name' | 'kalendarzBlokady'>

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

function blockedPeople(blocked: readonly BlockCollision[]): string {
  return blocked.map(({ name, blokada }) => `${name} (${opisBlokady(blokada)})`).join('; ')
}

/** Why the guests can't be invited on these days; null when they can. */
export function refusedInvitations(
  people: readonly Invitable[],
  entry: Pick<QuickCalendarForm, 'participants' | 'time' | 'endTime'>,
  days: readonly EntryDays[],
): string | null {
  const blocked = konfliktyBlokadWTerminie(people, entry, days)
  return blocked.length > 0 ? translate('blokadyKalendarza.odmowa', { kto: blockedPeople(blocked) }) : null
}

/** Why somebody else may not book this time in the owner's calendar, or in a guest's; null when he may. */
export function refusedBooking(
  people: readonly Invitable[],
  bookedBy: string,
  owner: string,
  { date = '', endDate = '', time = '', endTime = '', participants = [] }: Taking,
): string | null {
  if (!date) return null
  const days = [{ date, endDate }]
  const isOwn = toLowerTrimmed(owner) === toLowerTrimmed(bookedBy)
  const blocked = isOwn ? [] : konfliktyBlokadWTerminie(people, { participants: [owner], time, endTime }, days)
  if (blocked.length > 0) return translate('blokadyKalendarza.odmowaTerminu', { kto: blockedPeople(blocked) })
  return refusedInvitations(people, { participants, time, endTime }, days)
}
