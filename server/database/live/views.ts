import type { Held } from '@/core/database/wire'
import type { Selection } from '../reading/Selection'
import { digest } from '../storage/digest'

/** Two halves: which rows the reader gets, and what the copy of a row looks like. */
export function viewOf(selection: Selection, keys: readonly string[]): string {
  const { collection, filter, required, order, limit, trim } = selection
  const rows = digest([collection, keys, filter, required, limit === undefined ? null : [limit, order]])
  return `${rows}.${digest([trim?.key, trim?.appliesTo])}`
}

/** What a listener holds. Versions say nothing about copies that were made in another way: those count as outdated. */
export function heldVersions(held: Held | undefined, view: string): Map<string, number> {
  const areSameCopies = held?.view.split('.')[1] === view.split('.')[1]
  return new Map(held?.versions.map(([id, version]) => [id, areSameCopies ? version : 0]))
}
