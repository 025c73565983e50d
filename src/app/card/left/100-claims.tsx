import { KartaSzkod } from '@/claims/KartaSzkod'
import type { CardBinderProps } from '../../root'

export default function Claims({ root, card }: CardBinderProps) {
  const { user, userOrgId } = root
  return <KartaSzkod user={user} orgId={userOrgId} lead={card.lead} />
}
