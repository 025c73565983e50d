import { withoutSwitchedOff } from '@/core/people/people'
import { BossRequestsInbox } from '@/secretariat/inbox/BossRequestsInbox'
import { isOthersClient, mayAgree } from '../handlers/calendarHandlers'
import type { BinderProps } from '../root'
import { useActions } from '../useActions'

export default function Requests({ root }: BinderProps) {
  const { user, lock, openInbox, setOpenInbox, myAssistants, allUsersDisplayList } = root
  const actions = useActions(root, { mayAgree })
  return (
    <BossRequestsInbox
      {...actions}
      user={user}
      isUnlocked={lock.status === 'active'}
      opened={openInbox}
      isOthersClient={(leadId) => isOthersClient(root, leadId)}
      assistants={withoutSwitchedOff(myAssistants, allUsersDisplayList, ({ assistantUid }) => assistantUid)}
      emailOf={(leadId) => root.leads.find(({ id }) => id === leadId)?.email}
      onToggle={(isOpen) => setOpenInbox(isOpen ? {} : null)}
    />
  )
}
