// Some lists name the premium of a month. Stored is that of a year.
import { foldForMatch } from '@/core/texts/foldText'
import { kategorieRocznejSkladki } from '@/core/policies/policies'
import { categoryOfProduct } from '@/core/policies/productCategory'

/** How many make a year. In this order: "półroczna" holds "roczna", and "6 miesięcy" a month. */
const periods: [RegExp, number][] = [
  [/polrocz|pol roku|half|semi|\b6 (?:mies|month)/, 2],
  [/kwarta|quarter|\b3 (?:mies|month)/, 4],
  [/rocz|rok|annual|year|\b12 (?:mies|month)/, 1],
  [/mies|month|\bm c\b/, 12],
]

function timesAYear(text: string): number | undefined {
  const words = foldForMatch(text)
  return periods.find(([period]) => period.test(words))?.[1]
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
