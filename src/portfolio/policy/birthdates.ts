// The date of birth in a member's row: stored year first, shown and typed day first.
import { dataPL } from '@/core/time/formatDates'

/**
 * Puts the dots in while somebody types digits alone, from the fifth on: four may be a year, which is kept too. A month in
 * words stays.
 */
export function maskBirthdateTyping(text: string): string {
  if (/[./\-\p{L}]/u.test(text)) return text
  const digits = text.replace(/\D/g, '').slice(0, 8)
  return digits.replace(/^(\d\d)(\d\d)(?=\d)/, '$1.$2.')
}

/** Text that is no date is shown as it is. */
export function isoToDisplayDate(text: string | undefined): string {
  return dataPL(text) || (text ?? '')
}
