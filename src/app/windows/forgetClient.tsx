import { handleGdprForget } from '@/leads/gdpr/forgetClient'
import { OknoZapomnienia } from '@/leads/gdpr/OknoZapomnienia'
import type { BinderProps } from '../root'
import { useActions } from '../useActions'

export default function ForgetClient({ root }: BinderProps) {
  const { forgetLead, setIsForgetModalOpen } = root
  const actions = useActions(root, { handleGdprForget })
  if (!forgetLead) return null

  return (
    <OknoZapomnienia
      lead={forgetLead}
      onForget={actions.handleGdprForget}
      onClose={() => setIsForgetModalOpen(false)}
    />
  )
}
