import { useState } from 'react'
import { handleConfirmSale } from '@/leads/sale/confirmSale'
import { nowIso } from '@/core/time/today'
import { keepForm, keptForm } from '@/platform/keptForms'
import type { SaleForm } from '@/leads/sale/saleForm'
import { SalesSuccessModal } from '@/leads/sale/SalesSuccessModal'
import type { SaleDetails } from '@/core/records/sale'
import { declineDemo, isStandIn } from '../guide/guideDemoLead'
import type { KeptSale } from '../state/keptWindows'
import type { BinderProps, Root } from '../root'
import { useActions } from '../useActions'

async function confirmSale(root: Root, leadId: string, sale: SaleDetails, openedAt: string) {
  if (await handleConfirmSale(root, leadId, sale, openedAt)) closeSale(root)
}

function closeSale({ user, leadForSale, setIsSalesModalOpen }: Root) {
  if (leadForSale) keepForm(user.uid, `sale:${leadForSale.id}`, null)
  setIsSalesModalOpen(false)
}

export default function Sale({ root }: BinderProps) {
  const { user, leadForSale, rowPreferences } = root
  const actions = useActions(root, { confirmSale, closeSale, declineDemo })
  const name = `sale:${leadForSale?.id}` as const
  const [openedAt] = useState(() => keptForm<KeptSale>(user.uid, name).openedAt ?? nowIso())
  if (!leadForSale) return null
  const keep = (form: SaleForm | null) => keepForm(user.uid, name, form && { form, openedAt })

  return (
    <SalesSuccessModal
      key={leadForSale.id}
      lead={leadForSale}
      rowPreferences={rowPreferences}
      onConfirm={(leadId, sale) =>
        isStandIn(leadForSale) ? actions.declineDemo() : actions.confirmSale(leadId, sale, openedAt)
      }
      kept={keptForm<KeptSale>(user.uid, name).form}
      onKeep={(form) => isStandIn(leadForSale) || keep(form)}
      onClose={actions.closeSale}
    />
  )
}
