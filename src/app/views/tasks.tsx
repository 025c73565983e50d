import { toLowerTrimmed } from '@/core/contact/emails'
import { TasksView } from '@/calendar/day/TasksView'
import { useDayActions } from '../handlers/useDayActions'
import type { BinderProps } from '../root'

export default function Tasks({ root }: BinderProps) {
  const actionsFor = useDayActions(root, true)

  return (
    <TasksView
      email={toLowerTrimmed(root.ownerEmailForNewRecords('calendar'))}
      plan={root.taskPlan}
      getAllMeetings={root.getAllMeetings}
      voiceTasks={root.voiceTasks}
      actionsFor={actionsFor}
      isActuallyAdminMode={root.isActuallyAdminMode}
      viewAllCalendars={root.viewAllCalendars}
      getDisplayName={root.getDisplayName}
    />
  )
}
