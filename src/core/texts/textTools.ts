import { intlLocale } from './text'

/** Single blanks, none at the ends. Anything but a text gives the empty text. */
export function oczyscTekst(value: unknown): string {
  return typeof value === 'string' ? value.replace(/\s+/g, ' ').trim() : ''
}

/** The value as a trimmed text of at most `limit` characters. */
export function przytnij(value: unknown, limit = 300): string {
  return String(value ?? '')
    .trim()
    .slice(0, limit)
}

export function pad2(value: number | string): string {
  return String(value).padStart(2, '0')
}

export function capitalizeFirst(text: string): string {
  return text.charAt(0).toLocaleUpperCase(intlLocale()) + text.slice(1)
}

/** The items of a list typed with commas, semicolons or line ends between them. */
export function splitListText(text?: string | null, { keepRepeats = false } = {}): string[] {
  const items = (text ?? '')
    .split(/[,;\r\n]/)
    .map((item) => item.trim())
    .filter(Boolean)
  return keepRepeats ? items : [...new Set(items)]
}

/** The fallback stands in for a missing value and the empty text only; 0 and false are values. */
export function renderSafe<Value>(value: Value, fallback = '---'): NonNullable<Value> | string {
  return value === null || value === undefined || value === '' ? fallback : value
}

/** Chooses as in: 1 polisa, 2 polisy, 5 polis. */
export function polishPlural<Form>(count: number, one: Form, few: Form, many: Form): Form {
  if (count === 1) return one
  const units = count % 10
  const isTeen = count % 100 >= 12 && count % 100 <= 14
  return units >= 2 && units <= 4 && !isTeen ? few : many
}
