import { foldAccents } from '../texts/foldText'
import type { LifeFact } from '../records/lifeProfile'
import type { PolicyCategoryId } from '../records/policy'

/** In this order, on the folded label; notes may be in any of the interface's languages. */
const patterns: [PolicyCategoryId, RegExp][] = [
  ['motor', /auto|samoch|pojazd|motocykl|motor|skuter|car\b|vehicle|bike|wagen|voiture|coche/],
  ['agri', /ciagnik|traktor|maszyn|kombajn|gospodarstw|tractor|farm/],
  ['property', /dom|mieszkan|dzialk|nieruchom|lokal|house|flat|apartment|haus|wohnung|maison|casa|appart/],
]

/** The policy that a planned purchase calls for: by its words, or else by those that stood there before. */
export function purchaseCategory({ label, data }: Pick<LifeFact, 'label' | 'data'>): PolicyCategoryId | undefined {
  const text = foldAccents(label)
  return patterns.find(([, pattern]) => pattern.test(text))?.[0] ?? data?.category
}
