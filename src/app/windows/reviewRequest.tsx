import { ReviewRequestModal } from '@/messaging/reviews/ReviewRequestModal'
import type { BinderProps } from '../root'

export default function ReviewRequest({ root }: BinderProps) {
  const { user, prosbaOpiniaLead, setProsbaOpiniaLead, setAskedForReview, refreshLeadCache, openSettings } = root
  if (!prosbaOpiniaLead) return null
  const close = () => setProsbaOpiniaLead(null)
  return (
    <ReviewRequestModal
      lead={prosbaOpiniaLead}
      user={user}
      onClose={close}
      onWyslano={(leadId) => {
        setAskedForReview((asked) => ({ ...asked, [leadId]: true }))
        refreshLeadCache(leadId)
      }}
      onOtworzUstawienia={() => {
        close()
        openSettings('automatyzacje', 'ustawienia-opinie-google')
      }}
      requestConfirm={root.requestConfirm}
      setAiToast={root.setAiToast}
    />
  )
}
