import { zaokraglij2 } from '@/core/amounts/formatAmounts'
import { readMoney } from '@/core/amounts/readAmounts'
import type { WpisPuli } from '@/core/records/exchange'

export interface Przydzial {
  uid: string
  /** PLN */
  kwota: number
}

/** Only what is typed as a number above zero counts. */
export function przydzialyZ(typed: Readonly<Record<string, string>>): Przydzial[] {
  return Object.entries(typed)
    .map(([uid, text]) => ({ uid, kwota: readMoney(text) ?? 0 }))
    .filter(({ kwota }) => kwota > 0)
}

/** In whole grosze, so that a sum equal to the balance is not a hair above it. */
export function sumaPrzydzialow(przydzialy: readonly Przydzial[]): number {
  return przydzialy.reduce((sum, { kwota }) => sum + Math.round(kwota * 100), 0) / 100
}

/** What of a handed-out bonus was not taken back yet. */
export function leftToTakeBack({ typ, kwota, cofnieto = 0 }: WpisPuli): number {
  return typ === 'rozdzial' ? zaokraglij2(kwota - cofnieto) : 0
}
