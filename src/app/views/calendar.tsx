import { concerns } from '@/core/time/takenTime'
import { CalendarView } from '@/calendar/CalendarView'
import {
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
  const {
    user,
    allUsersDisplayList: agents,
    actingAs,
    viewAllCalendars,
    isActuallyAdminMode,
    selectedAgentFilter,
  } = root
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
        servedEmail: actingAs?.bossEmail,
        viewAllCalendars,
        isActuallyAdminMode,
        selectedAgentFilter,
      }}
      items={root.getAllMeetings}
      range={root.getCalendarRange}
      taken={root.takenTime.filter((term) => concerns(user.email, term))}
      leads={root.ownLeads}
      currentDate={root.currentDate}
      calendarMode={root.calendarMode}
      setCurrentDate={root.setCurrentDate}
      setCalendarMode={root.setCalendarMode}
      setViewAllCalendars={root.setViewAllCalendars}
      handleCalendarNav={root.handleCalendarNav}
      requestConfirm={root.requestConfirm}
      actions={actions}
    />
  )
}
