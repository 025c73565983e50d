// Reads amounts as people type them. The readers differ in what they forgive and in what they give for nonsense.
import { zaokraglij2 } from './formatAmounts'

const currencyWords = /zł|zl|pln/gi

function textOf(value: unknown): string {
  return String(value ?? '')
}

/** No blanks, and the first comma as the decimal point. */
function decimalText(value: unknown): string {
  return textOf(value).replace(/\s/g, '').replace(',', '.')
}

/** "12.500" złoty are twelve and a half thousand. Only for money: a rate in percent may have three decimals. */
function withoutThousandsDots(value: unknown): unknown {
  if (typeof value !== 'string') return value
  return value.replace(/^\s*[+-]?[1-9]\d{0,2}(\.\d{3})+(?![.\d])/, (thousands) => thousands.replaceAll('.', ''))
}

function finiteOrNull(number: number): number | null {
  return Number.isFinite(number) ? number : null
}

/** Drops signs and letters; 0 when unreadable. */
export function parseAmount(value: unknown): number {
  if (typeof value === 'number') return value
  return parsujSkladke(textOf(value).replace(/[^\d.,]/g, ''))
}

const leadingNumber = /^\s*[+-]?[\d\s.,]*\d/

/** The leading number, whatever word follows it; 0 when unreadable. Of a point and a comma the last parts the grosze. */
export function parsujSkladke(value: unknown): number {
  if (typeof value === 'number') return finiteOrNull(value) ?? 0
  const text = leadingNumber.exec(textOf(value))?.[0] ?? ''
  const thousandsMark = text.lastIndexOf(',') > text.lastIndexOf('.') ? '.' : ','
  const hasBothMarks = text.includes('.') && text.includes(',')
  return finiteOrNull(parseFloat(decimalText(hasBothMarks ? text.replaceAll(thousandsMark, '') : text))) ?? 0
}

/** As `parsujSkladke`, to whole grosze, and "12.500" has no grosze at all. */
export function kwotaZTekstu(value: unknown): number {
  return zaokraglij2(parsujSkladke(withoutThousandsDots(value)))
}

/** The whole text must be the number; NaN otherwise. */
export function liczbaZTekstu(value: unknown): number {
  const text = decimalText(value)
  return (text ? finiteOrNull(Number(text)) : null) ?? NaN
}

/** Knows thousands marks: "1.234,56 zł" and "1,234.56" are the same amount, "100.000" is a hundred thousand. */
export function odczytajKwote(value: unknown): number | null {
  if (typeof value === 'number') return finiteOrNull(value)
  const text = textOf(withoutThousandsDots(value)).replace(/\s/g, '').replace(currencyWords, '')
  const pointed = /,\d{1,2}$/.test(text) ? text.replaceAll('.', '').replace(/,(?=\d+$)/, '.') : text
  return /\d/.test(text) ? finiteOrNull(Number(pointed.replace(/[^\d.]/g, ''))) : null
}

/** A typed premium, or a rider's sum or rate: a number, with or without the currency. */
export function liczbaDodatku(value: unknown): number | null {
  return finiteOrNull(liczbaZTekstu(textOf(withoutThousandsDots(value)).replace(currencyWords, '')))
}

/** A typed goal in whole złoty, or with `decimals` as typed. "12.500" has no decimals; empty is no goal. */
export function parsujKwoteCelu(value: unknown, { decimals = false } = {}): number | null {
  if (!textOf(value).trim()) return null
  const typed = textOf(value).replace(/[^\d.,]/g, '')
  const amount = Number(decimalText(typeof value === 'string' ? withoutThousandsDots(typed) : typed))
  return finiteOrNull(decimals ? amount : Math.round(amount))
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
    .map(([, number, millions, thousands]) => parsujSkladke(number) * (millions ? 1e6 : thousands ? 1e3 : 1))
    .filter((amount) => amount > 0)
    .map(Math.round)
}
