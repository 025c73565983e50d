import { numberFormat } from '../texts/intlFormats'
import { currentLanguage, intlLocale } from '../texts/text'

type Amount = number | string | null | undefined

const withGrosze = numberFormat({ minimumFractionDigits: 2, maximumFractionDigits: 2, useGrouping: true })
const compact = numberFormat({ notation: 'compact', maximumSignificantDigits: 3 })
const withoutGrosze = numberFormat({ maximumFractionDigits: 0, useGrouping: true })

function orZero(amount: Amount): number {
  return Number(amount) || 0
}

/** Never the negative zero, which a formatter writes as "-0". */
function whole(amount: Amount): number {
  return Math.round(orZero(amount)) || 0
}

function isFiniteNumber(value: unknown): value is number {
  return Number.isFinite(value)
}

export function zaokraglij2(amount: number): number
export function zaokraglij2(amount: number | null): number | null
export function zaokraglij2(amount: number | null): number | null {
  return amount === null ? null : Math.round(amount * 100) / 100
}

/** Amounts are in złoty wherever somebody reads them; only Polish has the short mark. */
export function zloty(): string {
  return currentLanguage() === 'pl' ? 'zł' : 'PLN'
}

/** Never broken across lines. */
function marked(figure: string, mark: string): string {
  return mark ? `${figure}\u00a0${mark === 'zł' ? zloty() : mark}` : figure
}

/** Money on a screen: "1 480,00 PLN". The mark is that of the text around it; with an empty one the figure stands alone. */
export function formatMoney(amount: Amount, mark = 'PLN'): string {
  return marked(withGrosze().format(orZero(amount)), mark)
}

/** Money that has grosze only where there are some: "1 480 zł", "1 480,50 zł". Empty for anything but a number. */
export function shortMoney(amount: unknown, mark = 'zł'): string {
  if (!isFiniteNumber(amount)) return ''
  const rounded = zaokraglij2(amount) || 0
  return marked((Number.isInteger(rounded) ? withoutGrosze : withGrosze)().format(rounded), mark)
}

/** A stored note of a sale says "1200.00 PLN". */
export function withShownMoney(note: string): string {
  return note.replace(/\b\d+\.\d\d(?= PLN)/g, (amount) => formatMoney(amount, ''))
}

/** Money in whole złoty, where grosze tell nothing. */
export function kwotaZl(amount: Amount): string {
  return shortMoney(whole(amount))
}

/** As agreements and mails write it, with plain blanks: "1 234,50 zł". */
export function formatKwotyZl(amount: Amount): string {
  return shortMoney(orZero(amount)).replaceAll('\u00a0', ' ')
}

/** An amount as it is stored, and as form fields and prompts have it: "1250.50". */
export function formatAmount2(amount: unknown): string {
  return (isFiniteNumber(amount) ? amount : 0).toFixed(2)
}

/** As people write it into a field: "150" and "149.90". */
export function storedAmount(amount: number): string {
  return Number.isInteger(amount) ? String(amount) : formatAmount2(amount)
}

/** Short enough for a bar of a chart: "1.5 tys.", "12 tys.". */
export function kwotaTysiace(amount: Amount): string {
  const value = orZero(amount)
  if (currentLanguage() !== 'pl') return compact(intlLocale()).format(whole(value))
  return value < 1000 ? String(whole(value)) : `${(value / 1000).toFixed(value < 10_000 ? 1 : 0)} tys.`
}

/** Whole per cent. */
export function tekstProcentu(percent: Amount): string {
  return `${whole(percent)}%`
}

/** Up to two decimals. */
export function formatProcentu(percent: Amount): string {
  return `${String(zaokraglij2(orZero(percent))).replace('.', ',')}%`
}

/** A change with its sign. */
export function zmianaProcentowa(percent: number | null | undefined): string {
  if (percent === null || percent === undefined) return '—'
  return `${percent >= 0 ? '+' : ''}${percent}%`
}
