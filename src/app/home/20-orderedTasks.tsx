import { withoutSwitchedOff } from '@/core/people/people'
import { BossTasksPanel } from '@/secretariat/tasks/BossTasksPanel'
import type { BinderProps } from '../root'

export default function OrderedTasks({ root }: BinderProps) {
  const { user, userOrgId, myAssistants, allUsersDisplayList, currentLeads } = root
  const assistants = withoutSwitchedOff(myAssistants, allUsersDisplayList, ({ assistantUid }) => assistantUid)
  return <BossTasksPanel user={user} orgId={user.orgId || userOrgId} assistants={assistants} leads={currentLeads} />
}
