import { handleConfirmSale } from '@/leads/sale/confirmSale'
import { SalesSuccessModal } from '@/leads/sale/SalesSuccessModal'
import type { SaleDetails } from '@/core/records/sale'
import { declineDemo, isStandIn } from '../guide/guideDemoLead'
import type { BinderProps, Root } from '../root'
import { useActions } from '../useActions'

async function confirmSale(root: Root, leadId: string, sale: SaleDetails, openedAt: string) {
  if (await handleConfirmSale(root, leadId, sale, openedAt)) root.setIsSalesModalOpen(false)
}

export default function Sale({ root }: BinderProps) {
  const { leadForSale, openedLeads, adviserOf, setIsSalesModalOpen } = root
  const actions = useActions(root, { confirmSale, declineDemo })
  if (!leadForSale) return null

  return (
    <SalesSuccessModal
      key={leadForSale.id}
      lead={leadForSale}
      leadNow={openedLeads[leadForSale.id]}
      rowPreferences={adviserOf(leadForSale).rowPreferences}
      onConfirm={isStandIn(leadForSale) ? actions.declineDemo : actions.confirmSale}
      onClose={() => setIsSalesModalOpen(false)}
    />
  )
}
