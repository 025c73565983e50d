import { db } from '@/platform/database'
import { useClientPanelAccess } from '@/platform/rolloutSwitches'
import { ClientPortalCard } from '@/referrers/clientPanel/ClientPortalCard'
import type { CardBinderProps } from '../../root'

export default function ClientPanel({ root, card }: CardBinderProps) {
  const { user, userOrgId: orgId, isSuperAdmin: superAdmin, requestConfirm } = root
  const isOpen = useClientPanelAccess({ db, user, orgId, superAdmin })
  return isOpen && <ClientPortalCard lead={card.lead} requestConfirm={requestConfirm} />
}
