// Under "Składka" many write more than the amount. Where that may be another sum than the year's, it is left to them.
import { readMoney } from '@/core/amounts/readAmounts'

const figure = /^(\D*?)((?:(?<!\p{L})-)?(?:\d{1,3}(?:[^\S\n]\d{3}|[.,'’]\d{3})+(?!\d)|\d+)(?:[.,]\d+)?)(.*)$/su

/** "(2 raty)", "(2x620)". */
const remarks = /\([^)]*\d[^)]*(?:\)|$)/g

/** "Rata 620", "po 310", "x4 310". */
const partBefore = /(?<!\p{L})(?:rat[ay]|po)(?!\p{L})|[x×*]\s*$/iu

/** "2x620", "620 zł + 620", "620 (x2)", "620 I rata", "620 zł/rata", "12 tys.", "12.05.2026". */
const partAfter =
  /^[\s/(-]*(?:zł|zl|pln)?[\s/(-]*(?:[x×*+]\s*\d|\dx\b|(?:(?:i{1,3}|[nz]a)\s)?rat[aę](?!\W*\d)|tys|mln)|^[.,]\d/i

/** "620/900", "620 zł i 900", but not "1240, rata 620" or "1240 do 2027". */
const secondAmount = /^(?:[^\p{L}\d]|(?:zł|zl|pln|i|oraz)(?!\p{L}))*(?!20\d\d(?!\d))(?:\d\s)?\d{3}/iu

/** "OC 620, AC 900", but not "1240 OC 12.05.2026" or "1240 AC -10%". */
const amountOfCover =
  /(?<!\p{L})(?:oc|ac|nnw|ass|assistance|autocasco|szyby)(?!\p{L})[^\p{L}\d]*(?!20\d\d(?!\d)|\d\d?[./-]\d|\d+\s*(?:%|rat))\d\d/iu

/** Nobody pays as little a year: it tells how many there are, as in "4 raty" and "4r. 310". */
const mostParts = 12

/** Null for what can't be read. */
export function listedAmount(cell: string): number | null {
  const [, before = '', amount = '', beside = ''] = figure.exec(cell) ?? []
  const after = beside.replace(remarks, '')
  if (partBefore.test(before) || partAfter.test(beside)) return null
  if (secondAmount.test(after) || amountOfCover.test(after)) return null
  const money = readMoney(amount.replace(/['’]/g, ''))
  const isCount = money !== null && money > 0 && money <= mostParts && /^\s*rat|\d{3}/i.test(after)
  return isCount ? null : money
}
