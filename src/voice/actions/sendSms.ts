import { leadDisplayName } from '@/core/leads/leadNames'
import { cleanPhone } from '@/core/contact/phoneNumbers'
import { translate } from '@/core/texts/text'
import type { Intent } from './batch'
import { withoutPhone } from './refusals'
import { clientNotFound, ustalKlientaAkcji } from './ustalKlientaAkcji'

export const sendSms: Intent = async (batch, payload) => {
  const { clientName, phone, message } = payload
  const lead = await ustalKlientaAkcji(batch, payload, {
    tytul: translate('sek.wykonajAkcjeGlosowe.doKogoSms'),
    tresc: message,
    przyciskTak: translate('sek.wykonajAkcjeGlosowe.smsDo'),
  })
  if (lead) {
    if (!cleanPhone(lead.phone)) return withoutPhone(lead)
    batch.handleInitiateSms(lead, message)
    return { isDone: true, line: `💬 ${translate('quickCapture.toastSms', { name: leadDisplayName(lead) })}` }
  }

  if (!cleanPhone(phone)) return clientNotFound(payload)
  // Without an id, no card gets a line of history.
  batch.handleInitiateSms({ id: '', phone, name: clientName || phone }, message)
  return { isDone: true }
}
