import type { ListingTerms } from '@/core/records/exchange'
import { handleListLeadOnMarket } from '@/exchange/resale/listLeadOnMarket'
import { firstListingTerms, OknoWystawieniaNaGielde } from '@/exchange/resale/OknoWystawieniaNaGielde'
import type { BinderProps } from '../root'

export default function MarketListing({ root }: BinderProps) {
  const { leadToMarket, setLeadToMarket, listingTerms, setListingTerms } = root
  if (!leadToMarket) return null
  const { id } = leadToMarket
  const { leadId, terms = firstListingTerms } = listingTerms ?? {}

  function close(terms: ListingTerms) {
    setListingTerms({ leadId: id, terms })
    setLeadToMarket(null)
  }
  async function list(terms: ListingTerms) {
    if ((await handleListLeadOnMarket(id, terms)) === 'closed') close(terms)
  }
  return (
    <OknoWystawieniaNaGielde
      leadToMarket={leadToMarket}
      // The note tells of one client.
      terms={leadId === id ? terms : { ...terms, marketNote: '' }}
      onList={list}
      onClose={close}
    />
  )
}
