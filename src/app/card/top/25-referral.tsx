import { PlakietkaPolecenia } from '@/referrers/PlakietkaPolecenia'
import type { CardBinderProps } from '../../root'

export default function Referral({ root: { currentOrgData }, card: { lead, viewer } }: CardBinderProps) {
  return (
    <PlakietkaPolecenia
      lead={lead}
      adviser={viewer.adviser}
      nazwaBiura={currentOrgData?.companyName || currentOrgData?.name}
    />
  )
}
