import { cleanPhone } from '@/core/contact/phoneNumbers'
import { translate } from '@/core/texts/text'
import type { Intent } from './batch'
import { withoutPhone } from './refusals'
import { clientNotFound, ustalKlientaAkcji } from './ustalKlientaAkcji'

export const callClient: Intent = async (batch, payload) => {
  const lead = await ustalKlientaAkcji(batch, payload, {
    tytul: translate('sek.wykonajAkcjeGlosowe.doKogoZadzwonic'),
    przyciskTak: translate('sek.wykonajAkcjeGlosowe.zadzwonDo'),
  })
  const called = lead ?? { phone: payload.phone, name: payload.clientName || payload.phone }
  if (!cleanPhone(called.phone)) return lead ? withoutPhone(lead) : clientNotFound(payload)
  await batch.handleInitiateCall(called)
  return { isDone: true }
}
