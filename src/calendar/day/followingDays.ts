import { noteOf } from '@/core/time/dayItems'
import { toLowerTrimmed } from '@/core/contact/emails'
import { porownajTerminy } from '@/core/leads/leadMeetings'
import type { CalendarItem } from '@/core/records/calendar'

interface Sources {
  /** Sorted already. */
  meetings: readonly CalendarItem[]
  voiceTasks: readonly CalendarItem[]
  email: string
  isActuallyAdminMode: boolean
}

/** The open items after `today`: the person's own, or in the administrator's view everybody's. */
export function followingDays({ meetings, voiceTasks, email, isActuallyAdminMode }: Sources, today: string) {
  const isListed = ({ date, completed, user }: CalendarItem) =>
    !completed && !!date && date > today && (isActuallyAdminMode || toLowerTrimmed(user) === email)
  const listed = meetings.filter(isListed)
  const tasks = voiceTasks.filter(isListed)
  return tasks.length > 0 ? [...listed, ...tasks].sort(porownajTerminy) : listed
}

/** Topics that say nothing give way to the note. */
export function isTitledByNote(item: CalendarItem): boolean {
  return /Zadanie (z notatki|własne)/.test(item.topic ?? '') && noteOf(item) !== ''
}
