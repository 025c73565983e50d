import { isMap, sameValue } from '../database/storedValues'
import type { Data } from '../database/documents'
import { mergeList } from './mergeList'

/** A form when it was opened and as it stands now. Rows of its lists bear an `id`. */
export interface FormDraft<T> {
  opened: T
  edited: T
}

/** What others have stored meanwhile and the form would write over. */
export interface Replaced {
  place: string
  /** The value, or the whole row that it stands in. */
  theirs: unknown
}

/** What the person who saves has not been shown yet. */
export function isNews(replaced: readonly Replaced[], shown: readonly Replaced[]): boolean {
  return replaced.some((one) => !shown.some((other) => sameValue(one, other)))
}

/**
 * Lays what was changed in a form over the record as it is stored by now: field by field, and in lists row by row.
 * Where both have changed the same, the form wins, and `replaced` tells what that would lose. With `joined`, which gives
 * one text for both, nothing is lost: rows that were taken out of the form stay where others have changed their words.
 */
export function mergeForm<T extends object>(
  { opened, edited }: FormDraft<T>,
  stored: T,
  joined?: (versions: { before: unknown; mine: string; theirs: string }, place: string) => string,
): { merged: T; replaced: Replaced[] } {
  const replaced: Replaced[] = []

  function mergeValue(place: string, before: unknown, mine: unknown, theirs: unknown, shown: unknown): unknown {
    if (sameValue(mine, before) || sameValue(mine, theirs)) return theirs
    if (sameValue(theirs, before)) return mine
    if (Array.isArray(mine) && Array.isArray(theirs)) {
      return mergeItems(place, Array.isArray(before) ? before : [], mine, theirs)
    }
    if (isMap(mine) && isMap(theirs)) return mergeFields(place, isMap(before) ? before : {}, mine, theirs)
    if (joined && typeof mine === 'string' && typeof theirs === 'string') return joined({ before, mine, theirs }, place)
    replaced.push({ place, theirs: shown ?? null })
    return mine
  }

  function mergeFields(place: string, before: Data, mine: Data, theirs: Data): Data {
    const isRow = 'id' in theirs
    const names = Object.keys({ ...theirs, ...mine })
    const merged = names.map((name) => {
      const value = mergeValue(
        `${place}/${name}`,
        before[name],
        mine[name],
        theirs[name],
        isRow ? theirs : theirs[name],
      )
      return [name, value] as const
    })
    return Object.fromEntries(merged.filter(([, value]) => value !== undefined))
  }

  function mergeItems(place: string, before: unknown[], mine: unknown[], theirs: unknown[]): unknown[] {
    if (![...before, ...mine, ...theirs].every(isRow)) {
      const [old, own, others] = [before, mine, theirs].map((list) => new Set(list.map(keyOf)))
      const kept = theirs.filter((item) => own.has(keyOf(item)) || !old.has(keyOf(item)))
      return [...kept, ...mine.filter((item) => !old.has(keyOf(item)) && !others.has(keyOf(item)))]
    }
    const [opened, edited, stored] = [before, mine, theirs] as Row[][]
    const openedRows = new Map(opened.map((row) => [row.id, row]))
    const editedIds = new Set(edited.map(({ id }) => id))
    const takenOut = stored.filter((now) => {
      const old = openedRows.get(now.id)
      return old && !editedIds.has(now.id) && !(joined ? sameValue(wordsOf(now), wordsOf(old)) : sameValue(now, old))
    })
    if (!joined) replaced.push(...takenOut.map((now) => ({ place: `${place}/${now.id}`, theirs: now })))
    const merged = mergeList({ edited, opened, before: opened }, stored, {
      merge: (row, now) => mergeFields(`${place}/${now.id}`, row.opened, row.edited, now) as Row,
      adopt: (row) => row,
    })
    return joined ? [...merged, ...takenOut] : merged
  }

  return { merged: mergeFields('', opened as Data, edited as Data, stored as Data) as T, replaced }
}

type Row = Data & { id: string }

/** The same for equal values. Lists may be long, so nothing here compares their entries each with each. */
function keyOf(value: unknown): string {
  return JSON.stringify(value, (_, held: unknown) =>
    isMap(held) ? Object.fromEntries(Object.entries(held).toSorted(([a], [b]) => Number(a > b) - Number(a < b))) : held,
  )
}

const wordsOf = (row: Row) => Object.values(row).filter((value) => typeof value === 'string')

const isRow = (item: unknown): item is Row => isMap(item) && ['string', 'number'].includes(typeof item.id)

/** Older rows have no id. They get one by what tells them apart, the same at each reading. */
export function withRowIds<T extends { id?: string | number }>(
  rows: readonly T[] | undefined,
  nameOf: (row: T) => string,
): (T & { id: NonNullable<T['id']> })[] {
  const taken = new Set<unknown>(rows?.map(({ id }) => id))
  const namesakes = new Map<unknown, number>()
  return (rows ?? []).map((row) => {
    if (row.id) return { ...row, id: row.id }
    const name = nameOf(row).slice(0, 60) || '-'
    let count = namesakes.get(name) ?? 0
    const idNow = () => (count ? `${name}+${count}` : name)
    while (taken.has(idNow())) count++
    const id = idNow()
    taken.add(id)
    namesakes.set(name, count + 1)
    return { ...row, id: id as NonNullable<T['id']> }
  })
}
