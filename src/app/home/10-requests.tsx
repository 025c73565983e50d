import { BossRequestsInbox } from '@/secretariat/inbox/BossRequestsInbox'
import type { BinderProps } from '../root'

export default function Requests({ root }: BinderProps) {
  return <BossRequestsInbox user={root.user} isUnlocked={root.lock.status === 'active'} />
}
