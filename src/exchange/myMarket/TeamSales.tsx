import { UserRoundX } from 'lucide-react'
import { formatPhone } from '@/core/contact/phoneNumbers'
import type { SoldByTeam } from '@/core/records/exchange'
import type { ClientToForget } from '@/leads/gdpr/forgetClient'
import { useReading } from '@/office/useReading'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { InPortions } from '@/ui/InPortions'
import { ListRow } from '@/ui/ListRow'
import { LoadFailed } from '@/ui/LoadFailed'
import { useText } from '@/ui/useText'
import { callLeadHub } from '../hubService'
import { formatMarketDate } from '../market/marketLead'

interface Props {
  /** Whoever is being forgotten just now. */
  forgottenId: string
  onForget: (client: ClientToForget) => void
}

/** A manager has clients forgotten whom his people have sold. */
export function TeamSales({ forgottenId, onForget }: Props) {
  const { t } = useText('myMarket')
  const { report, hasFailed } = useReading(forgottenId, () => callLeadHub<{ sold: SoldByTeam[] }>('soldByTeam'))
  const sold = report?.sold ?? []
  if (hasFailed) return <LoadFailed text={t('soldByTeam')} />
  if (sold.length === 0) return null
  return (
    <Card flush title={t('soldByTeam')} count={sold.length}>
      <InPortions items={sold}>
        {({ id, seller, at, name, phone }) => (
          <ListRow
            key={id}
            // Whoever is to be forgotten must be told from the others, on a phone too.
            title={<span className="wrap-anywhere whitespace-normal">{name || t('soldWithoutCard')}</span>}
            text={
              <span className="whitespace-normal">
                {[formatPhone(phone), seller, formatMarketDate(at)].filter(Boolean).join(' · ')}
              </span>
            }
          >
            <Button variant="ghost" icon={UserRoundX} onClick={() => onForget({ id, name, saleId: id })}>
              {t('forget')}
            </Button>
          </ListRow>
        )}
      </InPortions>
    </Card>
  )
}
