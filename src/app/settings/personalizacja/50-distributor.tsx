import { DistributorPanel } from '@/claims/DistributorPanel'
import type { BinderProps } from '../../root'

export default function Distributor({ root: { user, userOrgId } }: BinderProps) {
  return <DistributorPanel user={user} orgId={userOrgId} />
}
