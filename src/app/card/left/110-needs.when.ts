import type { CardBinderProps, Root } from '../../root'

export default (_root: Root, { card: { lead, viewer } }: CardBinderProps) =>
  !lead.isMaskedByRodo && !lead.deleted && (viewer.isAdminView || viewer.isOwner)
