import type { Lead } from '@/core/records/lead'
import { opensUnfolded } from '@/leads/card/opensUnfolded'
import { Section } from '@/ui/Section'
import { useText } from '@/ui/useText'
import { ListingFacts } from './market/ListingFacts'
import { listingOfLead } from './market/marketLead'

/** What the exchange told of a client before he was bought. */
export function BoughtListing({ lead }: { lead: Lead }) {
  const { t } = useText()
  return (
    <Section title={t('marketplace.fromListing')} defaultOpen={opensUnfolded()}>
      <div className="text-sm">
        <ListingFacts lead={listingOfLead(lead)} onCard />
      </div>
    </Section>
  )
}
