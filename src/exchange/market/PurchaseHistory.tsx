import { ShoppingBag } from 'lucide-react'
import { leadIndexCollection } from '@/core/paths'
import type { Lead } from '@/core/records/lead'
import { Badge } from '@/ui/Badge'
import { Dialog } from '@/ui/Dialog'
import { EmptyState } from '@/ui/EmptyState'
import { ListRow } from '@/ui/ListRow'
import { Loading } from '@/ui/Loading'
import { LoadFailed } from '@/ui/LoadFailed'
import { useList } from '@/ui/useLive'
import { useText } from '@/ui/useText'
import { boughtBy, newestFirst } from '../boughtLeads'
import { formatMarketDate } from './marketLead'

interface Props {
  uid: string
  onOpen: (lead: Lead) => void
  onClose: () => void
}

export function PurchaseHistory({ uid, onOpen, onClose }: Props) {
  const { t } = useText()
  const { records, loading, error } = useList<Lead>([leadIndexCollection], [boughtBy(uid)])
  const history = newestFirst(records, (lead) => lead.createdAt)

  return (
    <Dialog
      forReading
      flush
      title={t('marketplace.purchaseHistory')}
      subtitle={t('marketplace.clickForDetails')}
      onClose={onClose}
    >
      {loading && <Loading text={t('common.loading')} />}
      {error && <LoadFailed />}
      {!loading && !error && history.length === 0 && (
        <EmptyState icon={ShoppingBag} title={t('marketplace.noPurchases')} />
      )}
      {history.map((lead) => (
        <ListRow
          key={lead.id}
          title={lead.name || [lead.firstName, lead.lastName].filter(Boolean).join(' ') || t('common.unknown')}
          text={[lead.location || lead.region, lead.category || t('sek.AgentMarketplace.ochrona')]
            .filter(Boolean)
            .join(' | ')}
          onClick={() => onOpen(lead)}
        >
          <span className="flex flex-col items-end gap-1">
            <Badge tone="success">{t('marketplace.inYourBase')}</Badge>
            <span className="caption num">{formatMarketDate(lead.purchasedAt || lead.createdAt)}</span>
          </span>
        </ListRow>
      ))}
    </Dialog>
  )
}
