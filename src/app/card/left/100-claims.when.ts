import type { CardBinderProps, Root } from '../../root'

/** Others than the agent and his manager see it once there is something to see. */
export default (_root: Root, { card }: CardBinderProps) => {
  const { isAdminView, isOwner } = card.viewer
  return isAdminView || isOwner || (card.lead.szkodySkrot?.liczba ?? 0) > 0
}
