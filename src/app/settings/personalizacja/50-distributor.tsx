import { DistributorPanel } from '@/claims/DistributorPanel'
import type { BinderProps } from '../../root'

export default function Distributor({ root: { user } }: BinderProps) {
  return <DistributorPanel user={user} />
}
