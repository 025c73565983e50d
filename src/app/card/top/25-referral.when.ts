import type { CardBinderProps, Root } from '../../root'

export default (_root: Root, { card: { lead } }: CardBinderProps) =>
  Boolean(lead.polecenieId) && !lead.isMaskedByRodo && !lead.deleted
