import { BoughtListing } from '@/exchange/BoughtListing'
import type { CardBinderProps } from '../../root'

export default function Listing({ card }: CardBinderProps) {
  return <BoughtListing lead={card.lead} />
}
