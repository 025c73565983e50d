import { numberFormat } from './intlFormats'

type Amount = number | string | null | undefined

const upToThreeDecimals = numberFormat()
const upToTwoDecimals = numberFormat({ maximumFractionDigits: 2 })
const twoDecimals = numberFormat({ minimumFractionDigits: 2, maximumFractionDigits: 2 })
const groupedTwoDecimals = numberFormat({ minimumFractionDigits: 2, maximumFractionDigits: 2, useGrouping: true })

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

/** Whole złoty. */
export function kwotaZl(amount: Amount): string {
  return `${upToTwoDecimals().format(whole(amount))} zł`
}

/** Always two decimals. */
export function kwotaZlGrosze(amount: Amount): string {
  return `${twoDecimals().format(orZero(amount))} zł`
}

/** Money on a screen: "1 480,00 PLN", never broken across lines. */
export function formatMoney(amount: Amount, locale?: string): string {
  return `${groupedTwoDecimals(locale).format(orZero(amount))}\u00a0PLN`
}

/** No decimals or two, and plain blanks between the thousands, as agreements write it: "1 234,50 zł". */
export function formatKwotyZl(amount: Amount): string {
  const [zloty, grosze] = zaokraglij2(orZero(amount)).toFixed(2).split('.')
  return `${zloty.replace(/\B(?=(\d{3})+$)/g, ' ')}${grosze === '00' ? '' : `,${grosze}`} zł`
}

/** Up to two decimals; empty for no amount. */
export function formatPln(amount: Amount): string {
  return amount === null || amount === undefined ? '' : `${upToTwoDecimals().format(orZero(amount))} zł`
}

/** Up to three decimals; empty for anything but a number. */
export function formatPlnIfNumber(amount: unknown): string {
  return isFiniteNumber(amount) ? `${upToThreeDecimals().format(amount)} zł` : ''
}

/** Two decimals after a point, without a currency. */
export function formatAmount2(amount: unknown): string {
  return (isFiniteNumber(amount) ? amount : 0).toFixed(2)
}

/** Short enough for a bar of a chart: "1.5 tys.", "12 tys.". */
export function kwotaTysiace(amount: Amount): string {
  const value = orZero(amount)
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
