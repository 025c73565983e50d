// The date of birth in a member's row: stored year first, shown and typed day first.
import { dataPL } from '@/core/time/formatDates'

/** Puts the dots in while somebody types digits alone. */
export function maskBirthdateTyping(text: string): string {
  if (/[./-]/.test(text)) return text
  const digits = text.replace(/\D/g, '').slice(0, 8)
  return [digits.slice(0, 2), digits.slice(2, 4), digits.slice(4)].filter(Boolean).join('.')
}

/** Text that is no date is shown as it is. */
export function isoToDisplayDate(text: string | undefined): string {
  return dataPL(text) || (text ?? '')
}
