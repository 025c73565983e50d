import { leadDisplayName } from '@/core/leads/leadNames'
import { translate } from '@/core/texts/text'
import type { Intent } from './batch'
import { clientNotFound, ustalKlientaAkcji } from './ustalKlientaAkcji'

export const findClient: Intent = async (batch, payload) => {
  const { clientName } = payload
  if (!clientName) return { line: translate('quickCapture.findClientEmpty') }
  const lead = await ustalKlientaAkcji(batch, payload, {
    tytul: translate('sek.wykonajAkcjeGlosowe.ktoraKarta'),
    przyciskTak: translate('sek.wykonajAkcjeGlosowe.otworz'),
  })
  if (!lead)
    return { ...clientNotFound(payload), view: 'list', listFilters: { statusFilter: [], searchTerm: clientName } }
  const line = `🔍 ${translate('quickCapture.toastFindClient', { name: leadDisplayName(lead) })}`
  return { isDone: true, line, leadId: lead.id }
}
