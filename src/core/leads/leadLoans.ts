/** What a lead gets when its loan ends, early or by time. The owner's list marks it until he opens the card. */
export const endedLoan = { isSupportActive: false, supporterEmail: '', supportFinishedUnread: true }

export const longestClosingNote = 3000

export function loanClosingText(name: string, summary: string): string {
  const note = summary.trim().slice(0, longestClosingNote) || 'Brak dodatkowej notatki.'
  return `WSPARCIE ZAKOŃCZONE przez ${name}. Podsumowanie: ${note}`
}
