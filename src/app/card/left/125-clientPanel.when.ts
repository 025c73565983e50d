import type { CardBinderProps, Root } from '../../root'

/** Only his agent invites a client and answers him. An archived one may still have his portal, which can be closed here. */
export default (_root: Root, { card: { lead, viewer } }: CardBinderProps) =>
  viewer.isOwner && (!lead.deleted || ['zaproszony', 'aktywny'].includes(lead.panelKlienta?.status ?? ''))
