import { sameValue } from '../database/storedValues'

/** One thing in a form and as it was stored when the form opened. A form may open with more than was stored. */
export interface Versions<Edited, Stored> {
  edited: Edited
  opened: Edited
  before: Stored
}

export interface Kind<Edited extends { id: string }, Stored> {
  /** Pairs records that bear no common id. */
  isSame?: (a: Stored, b: Stored) => boolean
  /** Whether others have added the same meanwhile, under an id of its own. */
  isAddedTwice?: (edited: Edited, stored: Stored) => boolean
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
  { isSame, isAddedTwice, merge, adopt }: Kind<Edited, Stored>,
): Edited[] {
  const counterparts = pairUp(before, stored, isSame)
  const places = new Map(opened.map(({ id }, place) => [id, place]))
  const paired = new Set(counterparts)
  const unpaired = stored.filter((item) => !paired.has(item))
  const others = new Map(unpaired.map((item) => [idOf(item), item]))

  const kept = edited.flatMap((item) => {
    const place = places.get(item.id)
    const own =
      place === undefined &&
      (others.get(item.id) ?? (isAddedTwice && unpaired.find((one) => !paired.has(one) && isAddedTwice(item, one))))
    if (own) {
      paired.add(own)
      const before = unfilled(item)
      return merge({ edited: item, opened: before, before: before as unknown as Stored }, own)
    }
    if (place === undefined) return item
    const versions = { edited: item, opened: opened[place], before: before[place] }
    const now = counterparts[place]
    if (now !== undefined) return merge(versions, now)
    if (sameValue(item, opened[place])) return []
    return place < before.length ? merge(versions, before[place]) : item
  })
  const added = stored.filter((item) => !paired.has(item))
  return [...kept, ...added.map(adopt)]
}

/**
 * How it opened, of what was added here and is stored already: by another page that had found it half filled in, or by a save
 * whose answer was lost. What stands there besides stays.
 */
export function unfilled<T extends { id: string }>(item: T): T {
  const isEmpty = (value: unknown) => value === '' || (Array.isArray(value) && value.length === 0)
  const fields = Object.entries(item).filter(([name, value]) => name === 'id' || isEmpty(value))
  return Object.fromEntries(fields) as T
}

/** For each earlier record the stored one that it has become: by id, else by what it holds. */
function pairUp<T>(before: readonly T[], stored: readonly T[], isSame: Kind<never, T>['isSame']): (T | undefined)[] {
  const free = new Set(stored.keys())
  const placesOf = new Map<string, number[]>()
  for (const [place, item] of [...stored.entries()].toReversed()) {
    const id = idOf(item)
    if (!id) continue
    const places = placesOf.get(id) ?? []
    places.push(place)
    placesOf.set(id, places)
  }
  const take = (place: number | undefined) => {
    if (place === undefined) return undefined
    free.delete(place)
    return stored[place]
  }
  const byId = before.map((item) => take(placesOf.get(idOf(item) ?? '')?.pop()))
  if (!isSame) return byId
  const placeOf = (item: T) => {
    for (const place of free) if (isSame(item, stored[place])) return place
  }
  return byId.map((found, n) => found ?? take(placeOf(before[n])))
}

export function idOf(item: unknown): string | undefined {
  return (item as { id?: string } | null)?.id
}
