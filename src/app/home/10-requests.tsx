import { BossRequestsInbox } from '@/secretariat/inbox/BossRequestsInbox'
import type { BinderProps } from '../root'

export default function Requests({ root }: BinderProps) {
  const { user, lock, openInbox, setOpenInbox } = root
  return (
    <BossRequestsInbox
      user={user}
      isUnlocked={lock.status === 'active'}
      opened={openInbox}
      onToggle={(isOpen) => setOpenInbox(isOpen ? {} : null)}
    />
  )
}
