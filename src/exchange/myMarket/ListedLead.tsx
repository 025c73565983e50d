import type { ComplaintRecord } from '@/core/records/exchange'
import type { Lead } from '@/core/records/lead'
import { formatPhone } from '@/core/phoneNumbers'
import { Badge } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { classes } from '@/ui/classes'
import { useText } from '@/ui/useText'
import { termsText } from './myMarket'

interface Props {
  lead: Lead
  isSold: boolean
  sale: ComplaintRecord | undefined
  onWithdraw: () => unknown
}

export function ListedLead({ lead, isSold, sale, onWithdraw }: Props) {
  const { t } = useText()
  const isReturned = isSold && sale?.status === 'UZNANA'
  return (
    <li className={classes('panel flex flex-wrap items-center gap-4 p-4', isSold && !isReturned && 'border-success')}>
      <div className="min-w-0 flex-1 basis-64">
        <p className="flex items-center gap-2">
          <strong className="truncate">{lead.name || t('sek.MyMarketDashboard.nieznany')}</strong>
          <Badge>{lead.policyType || t('sek.MyMarketDashboard.inne')}</Badge>
        </p>
        <p className="caption num">
          {t('sek.MyMarketDashboard.wycena')} {termsText(lead)}
        </p>
        {lead.phone && (
          <p className="caption num">
            {t('sek.MyMarketDashboard.widoczneDlaCiebie')} {formatPhone(lead.phone)}
          </p>
        )}
      </div>
      {isReturned && (
        <p className="text-sm text-muted">
          {t(sale.sellerGetsNothing ? 'myMarket.returnedUnpaid' : 'myMarket.returned')}
        </p>
      )}
      {isSold && !isReturned && <Badge tone="success">{t('myMarket.sold')}</Badge>}
      {!isSold && <Button onClick={onWithdraw}>{t('myMarket.withdraw')}</Button>}
    </li>
  )
}
