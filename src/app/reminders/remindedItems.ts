import type { CalendarItem } from '@/core/records/calendar'
import { translate } from '@/core/texts/text'
import { concerns } from '@/core/time/takenTime'
import { type CalendarSources, getAllMeetings } from '@/leads/meetings/getAllMeetings'

type Sources = Omit<CalendarSources, 'user' | 't'> & {
  user: NonNullable<CalendarSources['user']>
  /** What the calendar shows now. */
  getAllMeetings: readonly CalendarItem[]
}

/** The items on screen, and the person's own, also while somebody else's calendar is shown. */
export function remindedItems(root: Sources): readonly CalendarItem[] {
  const { user, leads, maskLead, actingAs, isActuallyAdminMode, getAllMeetings: shown } = root
  if (!actingAs && !isActuallyAdminMode) return shown
  const isMine = (item: Pick<CalendarItem, 'user' | 'participants'>) => concerns(user.email, item)
  const currentLeads = leads
    .filter(({ agentEmail, meetings }) =>
      meetings.some(({ user: owner, participants }) => isMine({ user: owner || agentEmail, participants })),
    )
    .map(maskLead)
  const ownView = { actingAs: null, isActuallyAdminMode: false, viewAllCalendars: false }
  const own = getAllMeetings({ ...root, ...ownView, currentLeads, t: translate })
  const ownIds = new Set(own.map(({ id }) => id))
  return [...own, ...shown.filter(({ id }) => !ownIds.has(id))]
}
