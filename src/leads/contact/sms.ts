import { makeHistoryEntry } from '@/core/leads/leadHistory'
import { cleanPhone } from '@/core/phoneNumbers'
import type { Lead } from '@/core/records/lead'
import { translate } from '@/core/text'
import type { SetToast } from '@/core/toastMessage'
import { db } from '@/platform/database'
import { isPhoneWidth } from '@/platform/device'
import { otworzLinkSystemowy } from '@/platform/systemLinks'
import { appendLeadHistory } from '../leadData'
import { smsAddress, wyslijSmsPrzezPilota } from './phoneRemote'

interface OpenDeps {
  setSmsLead: (lead: Lead) => void
  setSmsText: (text: string) => void
  setIsSmsModalOpen: (isOpen: boolean) => void
}

/** A phone opens its own messaging app; a desk opens the window that hands the text to the phone. */
export function handleInitiateSms(deps: OpenDeps, lead: Lead, text = ''): void {
  if (!cleanPhone(lead.phone)) return
  if (isPhoneWidth()) return otworzLinkSystemowy(smsAddress(lead.phone, text))
  deps.setSmsLead(lead)
  deps.setSmsText(text)
  deps.setIsSmsModalOpen(true)
}

interface SendDeps {
  user: { uid: string; email: string }
  smsLead: Lead | null
  setAiToast: SetToast
  setIsSmsModalOpen: (isOpen: boolean) => void
}

export async function handleSendRemoteSMS(deps: SendDeps, typed: string): Promise<void> {
  const { user, smsLead, setAiToast } = deps
  const text = typed.trim()
  if (!smsLead || !text) return
  const way = await wyslijSmsPrzezPilota({ db, user, numer: smsLead.phone, tekst: text }).catch((error: unknown) => {
    console.error('[Pilot] błąd SMS:', error)
    setAiToast({ type: 'error', message: translate('app.alertPhoneError') })
  })
  if (!way) return

  // The message is on its way: a window left open would invite sending it twice.
  deps.setIsSmsModalOpen(false)
  try {
    const entry = makeHistoryEntry('email', `💬 WYSŁANO WIADOMOŚĆ SMS (Pilot): ${text}`, user.email)
    await appendLeadHistory(db, smsLead.id, entry)
    setAiToast({ type: 'success', message: translate(way === 'pilot' ? 'app.toastSmsSent' : 'app.toastSmsNative') })
  } catch (error) {
    console.error('Błąd zapisu historii SMS:', error)
    setAiToast({ type: 'warning', message: translate('sek.OknoSms.przekazanoBezHistorii') })
  }
}
