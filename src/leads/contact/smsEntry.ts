import { makeHistoryEntry } from '@/core/leads/leadHistory'
import type { HistoryEntry } from '@/core/records/lead'

/** The same whichever phone writes it, so that a message which two of them have taken stands in the history once. */
export function smsEntry(text: string, author: string, sentAt: number): HistoryEntry {
  const entry = makeHistoryEntry('email', `💬 WYSŁANO WIADOMOŚĆ SMS (Pilot): ${text}`, author, new Date(sentAt))
  return { ...entry, id: `sms_${sentAt}`, what: ['sms'] }
}
