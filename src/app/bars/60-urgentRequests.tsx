import { UrgentRequestsBar } from '@/secretariat/bars/UrgentRequestsBar'
import type { BinderProps } from '../root'

export default function UrgentRequests({ root }: BinderProps) {
  const { user, lock, showRequest } = root
  return <UrgentRequestsBar user={user} isUnlocked={lock.status === 'active'} onShowRequest={showRequest} />
}
