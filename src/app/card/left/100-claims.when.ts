import { isLentTo } from '@/core/leads/leadAccess'
import type { CardBinderProps, Root } from '../../root'

/** Others than the agent and his manager see it once there is something to see. */
export default (_root: Root, { card }: CardBinderProps) => {
  const { isAdminView, isOwner, user } = card.viewer
  const { liczba = 0, otwarte = 0 } = card.lead.szkodySkrot ?? {}
  return isAdminView || isOwner || (isLentTo(card.lead, user) ? otwarte : liczba) > 0
}
