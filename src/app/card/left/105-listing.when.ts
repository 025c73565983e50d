import type { CardBinderProps, Root } from '../../root'

export default (_root: Root, { card: { lead } }: CardBinderProps) =>
  Boolean(lead.marketListing || lead.verifiedDesc?.trim()) && !lead.isMaskedByRodo
