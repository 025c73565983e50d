import { FinishSupportDialog } from '@/leads/loans/FinishSupportDialog'
import { handleFinishSupport } from '@/leads/loans/leadLoans'
import type { BinderProps } from '../root'
import { useActions } from '../useActions'

export default function FinishSupport({ root }: BinderProps) {
  const { setIsFinishSupportModalOpen } = root
  const actions = useActions(root, { handleFinishSupport })

  return (
    <FinishSupportDialog onFinish={actions.handleFinishSupport} onClose={() => setIsFinishSupportModalOpen(false)} />
  )
}
