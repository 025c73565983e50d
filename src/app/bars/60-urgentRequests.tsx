import { UrgentRequestsBar } from '@/secretariat/bars/UrgentRequestsBar'
import type { BinderProps } from '../root'

export default function UrgentRequests({ root }: BinderProps) {
  const { user, lock, handleViewChange } = root
  return (
    <UrgentRequestsBar
      user={user}
      isUnlocked={lock.status === 'active'}
      onGoToInbox={() => handleViewChange('dashboard')}
    />
  )
}
