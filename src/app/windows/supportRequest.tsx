import { toLowerTrimmed } from '@/core/contact/emails'
import { handleSupportRequest } from '@/leads/loans/leadLoans'
import { SupportRequestDialog } from '@/leads/loans/SupportRequestDialog'
import type { BinderProps } from '../root'
import { useActions } from '../useActions'

export default function SupportRequest({ root }: BinderProps) {
  const { user, supportAgents, setIsSupportModalOpen } = root
  const actions = useActions(root, { handleSupportRequest })

  return (
    <SupportRequestDialog
      helpers={supportAgents.filter(({ email }) => toLowerTrimmed(email) !== user.email)}
      onRequest={actions.handleSupportRequest}
      onClose={() => setIsSupportModalOpen(false)}
    />
  )
}
