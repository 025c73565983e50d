import { ReviewSettingsSection } from '@/messaging/reviews/ReviewSettingsSection'
import type { BinderProps } from '../../root'

export default function Reviews({ root: { user, setAiToast } }: BinderProps) {
  return <ReviewSettingsSection user={user} setAiToast={setAiToast} />
}
