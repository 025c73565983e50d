import { BossRequestsInbox } from '@/secretariat/inbox/BossRequestsInbox'
import { isOthersClient, mayAgree } from '../handlers/calendarHandlers'
import type { BinderProps } from '../root'
import { useActions } from '../useActions'

export default function Requests({ root }: BinderProps) {
  const { user, lock, openInbox, setOpenInbox, myAssistants } = root
  const actions = useActions(root, { mayAgree })
  return (
    <BossRequestsInbox
      {...actions}
      user={user}
      isUnlocked={lock.status === 'active'}
      opened={openInbox}
      isOthersClient={(leadId) => isOthersClient(root, leadId)}
      isOwnAssistant={(uid) => myAssistants.some(({ assistantUid, temporary }) => assistantUid === uid && !temporary)}
      emailOf={(leadId) => root.leads.find(({ id }) => id === leadId)?.email}
      onToggle={(isOpen) => setOpenInbox(isOpen ? {} : null)}
    />
  )
}
