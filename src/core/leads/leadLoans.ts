import { arrayUnion } from '../database/documents'
import { makeHistoryEntry } from './leadHistory'

/** What a lead gets when its loan ends, early or by time. The owner's list marks it until he opens the card. */
export const endedLoan = { isSupportActive: false, supporterEmail: '', supportFinishedUnread: true }

/** The same with a line in his history, where no helper has ended it. */
export function expiredLoan(helperEmail = '', now = new Date()) {
  const content = `WSPARCIE WYGASŁO: Dostęp dla ${helperEmail} dobiegł końca.`
  const entry = makeHistoryEntry('support', content, 'System', now)
  return { ...endedLoan, history: arrayUnion({ ...entry, what: ['auto'] }) }
}

export const longestClosingNote = 3000

export function loanClosingText(name: string, summary: string): string {
  const note = summary.trim().slice(0, longestClosingNote) || 'Brak dodatkowej notatki.'
  return `WSPARCIE ZAKOŃCZONE przez ${name}. Podsumowanie: ${note}`
}
