import type { CardBinderProps, Root } from '../../root'

/** Only his agent invites a client and answers him. */
export default (_root: Root, { card: { lead, viewer } }: CardBinderProps) => viewer.isOwner && !lead.deleted
