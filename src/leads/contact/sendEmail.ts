import { makeHistoryEntry } from '@/core/leads/leadHistory'
import { mailtoLink } from '@/core/texts/links'
import type { Lead } from '@/core/records/lead'
import { translate } from '@/core/texts/text'
import type { SetToast } from '@/ui/toastMessage'
import { db } from '@/platform/database'
import { otworzLinkSystemowy } from '@/platform/systemLinks'
import { appendLeadHistory } from '../leadData'

interface Deps {
  user: { email: string }
  setAiToast: SetToast
}

/** Opens the mail program, and notes that in the client's history. */
export async function handleSendEmail({ user, setAiToast }: Deps, lead: Lead): Promise<void> {
  if (!lead.email || lead.isMaskedByRodo) return
  otworzLinkSystemowy(mailtoLink(lead.email))
  const content = `📧 WYSŁANO WIADOMOŚĆ E-MAIL (Kliknięcie w adres: ${lead.email})`
  try {
    await appendLeadHistory(db, lead.id, { ...makeHistoryEntry('system', content, user.email), what: ['mail'] })
    setAiToast({ type: 'info', message: translate('app.toastEmailOpened') })
  } catch (error) {
    console.error('Błąd zapisu historii maila:', error)
  }
}
