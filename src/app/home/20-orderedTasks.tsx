import { BossTasksPanel } from '@/secretariat/tasks/BossTasksPanel'
import type { BinderProps } from '../root'

export default function OrderedTasks({ root }: BinderProps) {
  const { user, userOrgId, myAssistants, currentLeads } = root
  return <BossTasksPanel user={user} orgId={user.orgId || userOrgId} assistants={myAssistants} leads={currentLeads} />
}
