import type { CardBinderProps, Root } from '../../root'

/** Policies name the insured persons, so the button is not for a client whose name is hidden. */
export default (_root: Root, { card }: CardBinderProps) =>
  !card.lead.isMaskedByRodo && (card.viewer.isAdminView || card.viewer.isOwner)
