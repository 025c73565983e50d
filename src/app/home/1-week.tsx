import { TydzienAgenta } from '@/teams/week/TydzienAgenta'
import type { BinderProps } from '../root'

export default function Week({ root: { user, userOrgId } }: BinderProps) {
  return userOrgId && <TydzienAgenta user={user} userOrgId={userOrgId} />
}
