import { leadDisplayName } from '@/core/leads/leadNames'
import { leadPermissions } from '@/core/leads/leadPermissions'
import { statusLabel, statusSprzedana } from '@/core/leads/leadVocabulary'
import { translate, withColon } from '@/core/texts/text'
import type { Intent } from './batch'
import { beyondAccess, beyondFinanceAccess, staysBuyer } from './refusals'
import { spokenStatus } from './spokenStatus'
import { clientNotFound, ustalKlientaAkcji } from './ustalKlientaAkcji'

export const changeStatus: Intent = async (batch, payload, { __confirmed }) => {
  if (!payload.clientName || !payload.status) return { line: translate('quickCapture.statusMissingData') }
  const status = spokenStatus(payload.status)
  if (!status) return { line: translate('quickCapture.filterStatusNotFound') }

  const tytul = translate('sek.wykonajAkcjeGlosowe.zmienicStatus', { status: statusLabel(status) })
  const lead = await ustalKlientaAkcji(batch, payload, { tytul })
  if (!lead) return clientNotFound(payload)
  const may = leadPermissions(batch, lead)
  if (!may.card) return beyondAccess(lead)
  const name = leadDisplayName(lead)
  if (status === statusSprzedana) {
    if (!may.money) return beyondFinanceAccess()
    batch.openSale(lead)
    return { isDone: true, line: `${withColon(translate('lead.salesFor'))} ${name}` }
  }
  if (!may.status(status)) return staysBuyer(lead)

  const values = { name, status: statusLabel(status) }
  if (!__confirmed) return { question: translate('quickCapture.confirmStatus', values) }
  if (!(await batch.updateLeadStatus(lead.id, status))) throw new Error('The status was not stored.')
  return {
    isDone: true,
    isFinal: true,
    line: `✅ ${translate('quickCapture.toastStatusUpdated', values)}`,
    leadId: lead.id,
  }
}
