import { sameValue } from './database/storedValues'

/** One thing in a form and as it was stored when the form opened. */
export interface Versions<Edited, Stored> {
  edited: Edited
  opened: Edited
  before: Stored
}

export interface Kind<Edited extends { id: string }, Stored> {
  isSame: (a: Stored, b: Stored) => boolean
  merge: (versions: Versions<Edited, Stored>, stored: Stored) => Edited
  adopt: (stored: Stored) => Edited
}

/**
 * What stands in the form, in its order, and after it what others have added. What others have removed stays away
 * unless it was changed here.
 */
export function mergeList<Edited extends { id: string }, Stored>(
  { edited, opened, before }: Versions<readonly Edited[], readonly Stored[]>,
  stored: readonly Stored[],
  { isSame, merge, adopt }: Kind<Edited, Stored>,
): Edited[] {
  if (sameValue(stored, before)) return [...edited]
  const counterparts = pairUp(before, stored, isSame)
  const places = new Map(opened.map(({ id }, place) => [id, place]))

  const kept = edited.flatMap((item) => {
    const place = places.get(item.id)
    if (place === undefined) return item
    const now = counterparts[place]
    if (now !== undefined) return merge({ edited: item, opened: opened[place], before: before[place] }, now)
    return sameValue(item, opened[place]) ? [] : item
  })
  const added = stored.filter((item) => !counterparts.includes(item))
  return [...kept, ...added.map(adopt)]
}

/** For each earlier record the stored one that it has become: by id, else by what it holds. */
function pairUp<T>(before: readonly T[], stored: readonly T[], isSame: (a: T, b: T) => boolean): (T | undefined)[] {
  const free = [...stored]
  const take = (isIt: (item: T) => boolean) => {
    const place = free.findIndex(isIt)
    return place < 0 ? undefined : free.splice(place, 1)[0]
  }
  const byId = before.map((item) => idOf(item) && take((other) => idOf(other) === idOf(item)))
  return byId.map((found, place) => found || take((other) => isSame(before[place], other)))
}

export function idOf(item: unknown): string | undefined {
  return (item as { id?: string } | null)?.id
}
