import { handleConfirmSale } from '@/leads/sale/confirmSale'
import { clientPolicies } from '@/core/policies/policies'
import { keepForm, keptForm } from '@/platform/keptForms'
import type { SaleForm } from '@/leads/sale/saleForm'
import { SalesSuccessModal } from '@/leads/sale/SalesSuccessModal'
import type { SaleDetails } from '@/core/records/sale'
import { declineDemo, isStandIn } from '../guide/guideDemoLead'
import type { KeptSale } from '../state/keptWindows'
import type { BinderProps, Root } from '../root'
import { useActions } from '../useActions'

async function confirmSale(root: Root, leadId: string, sale: SaleDetails) {
  if (await handleConfirmSale(root, leadId, sale)) closeSale(root)
}

function closeSale({ user, leadForSale, setIsSalesModalOpen }: Root) {
  if (leadForSale) keepForm(user.uid, `sale:${leadForSale.id}`, null)
  setIsSalesModalOpen(false)
}

export default function Sale({ root }: BinderProps) {
  const { user, leadForSale, rowPreferences } = root
  const actions = useActions(root, { confirmSale, closeSale, declineDemo })
  if (!leadForSale) return null
  const name = `sale:${leadForSale.id}` as const
  const policies = clientPolicies(leadForSale).length
  const keep = (form: SaleForm | null) => keepForm(user.uid, name, form && { form, policies })

  return (
    <SalesSuccessModal
      key={leadForSale.id}
      lead={leadForSale}
      rowPreferences={rowPreferences}
      onConfirm={isStandIn(leadForSale) ? actions.declineDemo : actions.confirmSale}
      kept={keptForm<KeptSale>(user.uid, name).form}
      onKeep={(form) => isStandIn(leadForSale) || keep(form)}
      onClose={actions.closeSale}
    />
  )
}
