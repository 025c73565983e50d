// Reads numbers as people type them: money always through `readMoney`, rates, ages and measures through the others.
import { shortMoney, zaokraglij2 } from './formatAmounts'

function textOf(value: unknown): string {
  return String(value ?? '')
}

/** No blanks, and the first comma as the decimal point. */
function decimalText(value: unknown): string {
  return textOf(value).replace(/\s/g, '').replace(',', '.')
}

function finiteOrNull(number: number): number | null {
  return Number.isFinite(number) ? number : null
}

/**
 * The first amount that a text names, to whole grosze; null without one. Money has at most two decimals, so marks before
 * three digits each part the thousands: "12.500" and "1.234,56 zł" are what they are to a person.
 */
export function readMoney(value: unknown): number | null {
  if (typeof value === 'number') return finiteOrNull(zaokraglij2(value))
  const joined = textOf(value).replace(/(\d)\s+(?=\d)/g, '$1')
  const [found] = /-?\d+(?:[.,]\d+)*/.exec(joined) ?? []
  if (!found) return null
  const isWhole = /^-?[1-9]\d{0,2}(?:[.,]\d{3})+$/.test(found)
  const [, whole, decimals] = (!isWhole && /^(.*)[.,](\d+)$/.exec(found)) || ['', found, '']
  return finiteOrNull(zaokraglij2(Number(`${whole.replace(/[.,]/g, '')}.${decimals}`)))
}

/** Thousands that are parted at all are so by one and the same mark. */
const oneAmount = /^(?:\d+|\d{1,3}([\s.,])\d{3}(?:\1\d{3})*)(?:,\d{0,2}|\.\d*)?$/

/** The amount of a text that names nothing else; null for "200-300", "100 000, 200 000" and words. */
export function bareMoney(typed: unknown): number | null {
  const text = textOf(typed).trim()
  return oneAmount.test(text) ? readMoney(text) : null
}

/** Money on a screen that was typed as free text: a bare figure as `shortMoney` writes it, "200-300" and words as typed. */
export function typedMoney(typed: unknown, mark = 'PLN'): string {
  const text = textOf(typed).trim()
  const amount = bareMoney(text)
  if (amount !== null) return shortMoney(amount, mark)
  return /\d$/.test(text) ? `${text} ${mark}` : text
}

/** A rate, a share or a number of hours: the whole text must be the number; NaN otherwise. */
export function liczbaZTekstu(value: unknown): number {
  const text = decimalText(value)
  return (text ? finiteOrNull(Number(text)) : null) ?? NaN
}

/** The first run of digits anywhere in the text: "ok. 35 lat" is 35. */
export function parseLooseNumber(value: unknown): number | null {
  if (typeof value === 'number') return Number.isNaN(value) ? null : value
  const match = /\d+(?:\.\d+)?/.exec(textOf(value).replace(',', '.'))
  return match && Number(match[0])
}

/** All digits of the text as one number: "1 250 zł" is 1250. */
export function parseLooseInt(value: unknown): number | null {
  return finiteOrNull(typeof value === 'number' ? value : parseInt(textOf(value).replace(/\D/g, ''), 10))
}

/** A typed measure, kept within its bounds. Zero and nonsense give the fallback. */
export function measure(value: number | string | undefined, fallback: number, min: number, max: number): number {
  return Math.min(Math.max(parseInt(String(value), 10) || fallback, min), max)
}

/** The whole amounts that a text mentions, "300 tys." and "1,5 mln" included. */
export function kwotyWTekscie(text: string | null | undefined): number[] {
  const joined = textOf(text)
    .toLowerCase()
    .replace(/(\d)[\s.](?=\d{3}(?!\d))/g, '$1')
  return [...joined.matchAll(/(\d+(?:,\d+)?)\s*(?:(mln|milion)|(tys))?/g)]
    .map(([, number, millions, thousands]) => Number(number.replace(',', '.')) * (millions ? 1e6 : thousands ? 1e3 : 1))
    .filter((amount) => amount > 0)
    .map(Math.round)
}
