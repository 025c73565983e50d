import { toLowerTrimmed } from '@/core/contact/emails'
import { concerns } from '@/core/time/takenTime'
import { CalendarView } from '@/calendar/CalendarView'
import {
  calendarToName,
  handleEventDrop,
  onCreateSmartPlannerEvents,
  onZapiszBlokady,
  openMeetingEdit,
  openNewCalendarEntry,
} from '../handlers/calendarHandlers'
import { openBriefing } from '../handlers/openBriefing'
import type { BinderProps } from '../root'
import { useActions } from '../useActions'

export default function Calendar({ root }: BinderProps) {
  const { user, allUsersDisplayList: agents, viewAllCalendars, isActuallyAdminMode, selectedAgentFilter } = root
  const owner = root.ownerEmailForNewRecords('calendar')
  const served = owner === user.email ? undefined : owner
  const blocks =
    served && agents.find(({ email }) => toLowerTrimmed(email) === toLowerTrimmed(served))?.kalendarzBlokady
  const actions = useActions(root, {
    handleEventDrop,
    onCreateSmartPlannerEvents,
    onOpenBriefing: openBriefing,
    onZapiszBlokady,
    openMeetingEdit,
    openNewCalendarEntry,
  })

  return (
    <CalendarView
      scope={{
        user,
        agents,
        servedEmail: served,
        viewAllCalendars,
        isActuallyAdminMode,
        selectedAgentFilter,
      }}
      items={root.getAllMeetings}
      range={root.getCalendarRange}
      planned={{
        diary: { taken: root.takenTime.filter((term) => concerns(owner, term)), blocks: blocks || [] },
        leads: served ? root.currentLeads.filter(({ deleted }) => !deleted) : root.ownLeads,
        calendarName: calendarToName(root, owner),
      }}
      currentDate={root.currentDate}
      calendarMode={root.calendarMode}
      setCurrentDate={root.setCurrentDate}
      setCalendarMode={root.setCalendarMode}
      setViewAllCalendars={root.setViewAllCalendars}
      handleCalendarNav={root.handleCalendarNav}
      requestConfirm={root.requestConfirm}
      mayMove={({ isGlobalEvent, user: holder }) => !isGlobalEvent || root.canEditCalendarEntry(holder)}
      actions={actions}
    />
  )
}
