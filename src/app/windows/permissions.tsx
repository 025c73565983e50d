import { requestCallerOverlay } from '@/platform/native/callerOverlay'
import { requestMicrophone, requestNotifications } from '@/platform/native/permissions'
import { requestContactsPermission, syncPhoneContacts } from '@/platform/native/phoneBook'
import { usePermissionsSheet } from '../native/usePermissionsSheet'
import { PermissionsOnboarding } from '../PermissionsOnboarding'
import type { BinderProps, Root } from '../root'
import { useActions } from '../useActions'

async function requestContacts({ phoneBookLeads }: Root) {
  if (await requestContactsPermission()) await syncPhoneContacts(phoneBookLeads)
}

export default function Permissions({ root }: BinderProps) {
  const actions = useActions(root, { requestContacts })
  const { isOpen, finish } = usePermissionsSheet()
  if (!isOpen) return null

  return (
    <PermissionsOnboarding
      requestContacts={actions.requestContacts}
      requestNotifications={requestNotifications}
      requestMicrophone={requestMicrophone}
      requestCallerOverlay={requestCallerOverlay}
      onFinish={finish}
    />
  )
}
