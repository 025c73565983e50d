// Some lists name the premium of a month. Stored is that of a year.
import { foldForMatch } from '@/core/texts/foldText'
import { kategorieRocznejSkladki } from '@/core/policies/policies'
import { categoryOfProduct } from '@/core/policies/productCategory'

/** How many make a year. In this order: "półroczna" holds "roczna", and "6 miesięcy" a month. */
const periods: [RegExp, number][] = [
  [/polrocz|pol roku|half|semi|\b6 (?:mies|month)/, 2],
  [/kwart|\bkw\b|quarter|\b3 (?:mies|month)/, 4],
  [/rocz|rok|annual|year|\b12 (?:mies|month)/, 1],
  [/mies|month/, 12],
]

function timesAYear(text: string): number | undefined {
  // "12 m-cy" are twelve months.
  const words = foldForMatch(text).replace(/\bm(?:s?c)?\b/g, 'month')
  return periods.find(([period]) => period.test(words))?.[1]
}

/** Beside the amount itself, as in "150 zł/mies.", "150 miesięcznie" and "mies. 150". */
const besideAmount =
  /^(?:(\p{L}[\p{L}-]*)\.?\s)?[\d\s.,]*\d(?:,-)?\s*(?:zł|zl|pln)?\s*(\/|na\s|za\s|co\s)?\s*((?:\d\d?\s|pół\s)?\p{L}[\p{L}-]*)?/iu

/** "150 zł/mies." is a month's whatever was sold, and "1800 rocznie" a year's. The others tell no more than a column of frequencies. */
export function periodOfPremium(cell: string): { heading?: string; frequency?: string } {
  const [, before = '', sign = '', after = ''] = besideAmount.exec(cell) ?? []
  const period = [after, before].find(timesAYear)
  if (!period) return {}
  return /^(?:\/|[nz]a)/i.test(sign) || timesAYear(period) === 1 ? { heading: period } : { frequency: period }
}

/**
 * By how much a row's premium is multiplied. A frequency tells it for life policies and the like. Cars and homes are sold
 * by the year: theirs says in how many parts that premium is paid, as it does beside a premium that is called the total.
 */
export function premiumsAYear(heading: string, frequency = '', product = ''): number {
  const ofHeading = timesAYear(heading)
  if (ofHeading || !frequency || /laczn|przypis|total/.test(foldForMatch(heading))) return ofHeading ?? 1
  const times = timesAYear(frequency) ?? 1
  const kind = categoryOfProduct(product)
  if (kind === 'other') return times === 12 ? times : 1
  return kategorieRocznejSkladki.includes(kind) ? 1 : times
}
