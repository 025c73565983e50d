import { ReviewCardSection } from '@/messaging/reviews/ReviewCardSection'
import type { CardBinderProps } from '../../root'

export default function Review({ root, card }: CardBinderProps) {
  const { user, setProsbaOpiniaLead, setAiToast } = root
  return (
    <ReviewCardSection lead={card.lead} user={user} onPoprosOOpinie={setProsbaOpiniaLead} setAiToast={setAiToast} />
  )
}
