import { Flag, Store } from 'lucide-react'
import { where } from '@/core/database/documents'
import { canComplainMarketLead, isListedLead, isMarketplaceLead } from '@/core/leads/marketLeads'
import { marketComplaintsCollection } from '@/core/database/paths'
import type { ComplaintRecord } from '@/core/records/exchange'
import { Button } from '@/ui/Button'
import { useNow } from '@/ui/useNow'
import { useList } from '@/ui/useLive'
import { useText } from '@/ui/useText'
import type { CardProps } from './cardProps'

/** What can be done with a client who was bought. Only his own adviser sells him again, and nobody who visits his account. */
export function ExchangeButtons({ lead, viewer, actions, className }: CardProps & { className?: string }) {
  const { t } = useText('leadCard')
  const now = useNow(60_000)
  const { openMarketListing, openComplaint } = actions
  const isBought = isMarketplaceLead(lead) && !isListedLead(lead)
  // Whoever bought him complains, and gets the money back.
  const [purchase] = useList<ComplaintRecord>(isBought ? [marketComplaintsCollection] : null, [
    where('buyerUid', '==', viewer.user.uid),
    where('leadId', '==', lead.id),
  ]).records

  return (
    <>
      {isBought && viewer.isOwner && !viewer.isGhostMode && (
        <Button icon={Store} className={className} onClick={() => openMarketListing(lead)}>
          {t('listToMarket')}
        </Button>
      )}
      {canComplainMarketLead(purchase, now) && (
        <Button icon={Flag} className={className} onClick={() => openComplaint(lead)}>
          {t('fileComplaint')}
        </Button>
      )}
    </>
  )
}
