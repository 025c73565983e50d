import { isLentTo } from '@/core/leads/leadAccess'
import type { CardBinderProps, Root } from '../../root'

/** Others than the agent and his manager see it once there is something to see. To whom a client is lent, his claims are not. */
export default (_root: Root, { card }: CardBinderProps) => {
  const { isAdminView, isOwner, user } = card.viewer
  return isAdminView || isOwner || ((card.lead.szkodySkrot?.liczba ?? 0) > 0 && !isLentTo(card.lead, user))
}
