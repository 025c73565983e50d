import { handleConfirmSale } from '@/leads/sale/confirmSale'
import { SalesSuccessModal } from '@/portfolio/sale/SalesSuccessModal'
import { declineDemo, isStandIn } from '../guide/guideDemoLead'
import type { BinderProps } from '../root'
import { useActions } from '../useActions'

export default function Sale({ root }: BinderProps) {
  const { leadForSale, rowPreferences, setIsSalesModalOpen } = root
  const actions = useActions(root, { handleConfirmSale, declineDemo })
  if (!leadForSale) return null

  return (
    <SalesSuccessModal
      key={leadForSale.id}
      lead={leadForSale}
      rowPreferences={rowPreferences}
      onConfirm={isStandIn(leadForSale) ? actions.declineDemo : actions.handleConfirmSale}
      onClose={() => setIsSalesModalOpen(false)}
    />
  )
}
