import { leadPermissions, mayEditLead } from '@/core/leads/leadPermissions'
import type { CardBinderProps, Root } from '../../root'

export default (root: Root, { card: { lead } }: CardBinderProps) =>
  !lead.isMaskedByRodo && !lead.deleted && mayEditLead(root, lead) && leadPermissions(root, lead).needs
