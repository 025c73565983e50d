import { ReviewCandidatesList } from '@/messaging/reviews/ReviewCandidatesList'
import type { BinderProps } from '../root'

export default function Reviews({ root }: BinderProps) {
  const { ownLeads, askedForReview, setProsbaOpiniaLead, setAiToast } = root
  return (
    <ReviewCandidatesList
      leads={ownLeads}
      ukryteIds={askedForReview}
      onPoprosOOpinie={setProsbaOpiniaLead}
      setAiToast={setAiToast}
    />
  )
}
