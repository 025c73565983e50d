import { Flag, Store } from 'lucide-react'
import { canComplainMarketLead, isListedLead, isMarketplaceLead } from '@/core/leads/marketLeads'
import { Button } from '@/ui/Button'
import { useNow } from '@/ui/useNow'
import { useText } from '@/ui/useText'
import type { CardProps } from './cardProps'

/** What the agent of a bought client can do with his purchase. */
export function ExchangeButtons({ lead, actions, className }: CardProps & { className?: string }) {
  const { t } = useText('leadCard')
  const now = useNow(60_000)
  const { openMarketListing, openComplaint } = actions

  return (
    <>
      {isMarketplaceLead(lead) && !isListedLead(lead) && (
        <Button icon={Store} className={className} onClick={() => openMarketListing(lead)}>
          {t('listToMarket')}
        </Button>
      )}
      {canComplainMarketLead(lead, now) && (
        <Button icon={Flag} className={className} onClick={() => openComplaint(lead)}>
          {t('fileComplaint')}
        </Button>
      )}
    </>
  )
}
