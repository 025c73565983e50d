import type { ListingTerms } from '@/core/records/exchange'
import { handleListLeadOnMarket } from '@/exchange/resale/listLeadOnMarket'
import { firstListingTerms, OknoWystawieniaNaGielde } from '@/exchange/resale/OknoWystawieniaNaGielde'
import type { BinderProps } from '../root'

export default function MarketListing({ root }: BinderProps) {
  const { leadToMarket, setLeadToMarket, listingTerms, setListingTerms } = root
  if (!leadToMarket) return null
  const { id } = leadToMarket

  function close(terms: ListingTerms) {
    setListingTerms(terms)
    setLeadToMarket(null)
  }
  async function list(terms: ListingTerms) {
    if ((await handleListLeadOnMarket(id, terms)) === 'closed') close(terms)
  }
  return (
    <OknoWystawieniaNaGielde
      leadToMarket={leadToMarket}
      terms={listingTerms ?? firstListingTerms}
      onList={list}
      onClose={close}
    />
  )
}
