import { noteOf } from '@/core/time/dayItems'
import { toLowerTrimmed } from '@/core/contact/emails'
import { porownajTerminy } from '@/core/leads/leadMeetings'
import type { CalendarItem } from '@/core/records/calendar'

interface Sources {
  /** Sorted already. */
  meetings: readonly CalendarItem[]
  /** The signed-in person's own. */
  voiceTasks: readonly CalendarItem[]
  /** Whose calendar is on screen. */
  email: string
  isActuallyAdminMode: boolean
}

/** The open items after `today`: those of that calendar, or in the administrator's view everybody's. */
export function followingDays({ meetings, voiceTasks, email, isActuallyAdminMode }: Sources, today: string) {
  const isComing = ({ date, completed }: CalendarItem) => !completed && !!date && date > today
  const listed = meetings.filter(
    (item) => isComing(item) && (isActuallyAdminMode || toLowerTrimmed(item.user) === email),
  )
  const tasks = voiceTasks.filter(isComing)
  return tasks.length > 0 ? [...listed, ...tasks].sort(porownajTerminy) : listed
}

/** Topics that say nothing give way to the note. */
export function isTitledByNote(item: CalendarItem): boolean {
  return /Zadanie (z notatki|własne)/.test(item.topic ?? '') && noteOf(item) !== ''
}
