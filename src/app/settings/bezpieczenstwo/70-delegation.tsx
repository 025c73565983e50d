import { DelegationPanel } from '@/secretariat/grants/DelegationPanel'
import type { BinderProps } from '../../root'

export default function Delegation({ root }: BinderProps) {
  const { user, userOrgId, requestConfirm } = root
  return <DelegationPanel user={user} userOrgId={userOrgId} requestConfirm={requestConfirm} />
}
