import type { CardBinderProps, Root } from '../../root'

export default (root: Root, { card: { lead, viewer } }: CardBinderProps) =>
  !root.isGhostMode && !lead.isMaskedByRodo && !lead.deleted && (viewer.isAdminView || viewer.isOwner)
