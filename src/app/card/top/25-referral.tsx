import { nazwaLubEmail } from '@/core/people/people'
import { PlakietkaPolecenia } from '@/referrers/PlakietkaPolecenia'
import type { CardBinderProps } from '../../root'

export default function Referral({ root: { user, currentOrgData }, card }: CardBinderProps) {
  return (
    <PlakietkaPolecenia
      lead={card.lead}
      nazwaAgenta={nazwaLubEmail(user)}
      nazwaBiura={currentOrgData?.companyName || currentOrgData?.name}
    />
  )
}
