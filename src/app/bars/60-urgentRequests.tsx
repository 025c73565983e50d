import { UrgentRequestsBar } from '@/secretariat/bars/UrgentRequestsBar'
import { isOthersClient, mayAgree } from '../handlers/calendarHandlers'
import type { BinderProps } from '../root'
import { useActions } from '../useActions'

export default function UrgentRequests({ root }: BinderProps) {
  const { user, lock, showRequest } = root
  const actions = useActions(root, { mayAgree })
  return (
    <UrgentRequestsBar
      {...actions}
      user={user}
      isUnlocked={lock.status === 'active'}
      isOthersClient={(leadId) => isOthersClient(root, leadId)}
      onShowRequest={showRequest}
    />
  )
}
