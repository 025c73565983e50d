import { TasksBar } from '@/secretariat/bars/TasksBar'
import type { BinderProps } from '../root'

export default function Tasks({ root }: BinderProps) {
  const { user, myAssistantDelegations, openSecretariat } = root
  return (
    <TasksBar
      user={user}
      bossUids={myAssistantDelegations.map(({ bossUid }) => bossUid)}
      onGoToTasks={() => openSecretariat('tasks')}
    />
  )
}
