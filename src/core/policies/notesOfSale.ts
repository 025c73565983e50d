import type { NotesOfSale } from '../records/policy'

const isNoted: Record<keyof NotesOfSale, true> = {
  soldAt: true,
  soldBy: true,
  enteredOn: true,
  saleEnteredAt: true,
  activeSince: true,
  ratesAtSale: true,
  soldToPerson: true,
  renewsNothing: true,
}

/** All that belongs to one sale, wherever a policy is copied, shown or compared. */
export const notesOfSale: readonly string[] = Object.keys(isNoted)
