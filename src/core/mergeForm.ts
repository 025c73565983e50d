import { isMap, sameValue } from './database/storedValues'
import type { Data } from './database/documents'
import { mergeList } from './mergeList'
import { isIsoDay } from './time/days'
import { dataPL, formatDateTime } from './time/formatDates'

/** A form when it was opened and as it stands now. Rows of its lists bear an `id`. */
export interface FormDraft<T> {
  opened: T
  edited: T
}

/** What others have stored meanwhile and the form would write over. */
export interface Replaced {
  place: string
  /** As somebody reads it. */
  theirs: string
}

/**
 * Lays what was changed in a form over the record as it is stored by now: field by field, and in lists row by row.
 * Where both have changed the same, the form wins, and `replaced` tells what that would lose.
 */
export function mergeForm<T extends object>(
  { opened, edited }: FormDraft<T>,
  stored: T,
): { merged: T; replaced: Replaced[] } {
  const replaced: Replaced[] = []

  function mergeValue(place: string, before: unknown, mine: unknown, theirs: unknown, shown: unknown): unknown {
    if (sameValue(mine, before) || sameValue(mine, theirs)) return theirs
    if (sameValue(theirs, before)) return mine
    if (Array.isArray(mine) && Array.isArray(theirs)) {
      return mergeItems(place, Array.isArray(before) ? before : [], mine, theirs)
    }
    if (isMap(mine) && isMap(theirs)) return mergeFields(place, isMap(before) ? before : {}, mine, theirs)
    replaced.push({ place, theirs: textOf(shown) })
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
      const isIn = (list: unknown[], item: unknown) => list.some((other) => sameValue(other, item))
      const kept = theirs.filter((item) => isIn(mine, item) || !isIn(before, item))
      return [...kept, ...mine.filter((item) => !isIn(before, item) && !isIn(theirs, item))]
    }
    const [opened, edited, stored] = [before, mine, theirs] as Row[][]
    for (const now of stored) {
      const old = opened.find(({ id }) => id === now.id)
      const isRemoved = old && !edited.some(({ id }) => id === now.id)
      if (isRemoved && !sameValue(now, old)) replaced.push({ place: `${place}/${now.id}`, theirs: textOf(now) })
    }
    return mergeList({ edited, opened, before: opened }, stored, {
      isSame: () => false,
      merge: (row, now) => mergeFields(`${place}/${now.id}`, row.opened, row.edited, now) as Row,
      adopt: (row) => row,
    })
  }

  return { merged: mergeFields('', opened as Data, edited as Data, stored as Data) as T, replaced }
}

type Row = Data & { id: string }

const isRow = (item: unknown): item is Row => isMap(item) && ['string', 'number'].includes(typeof item.id)

function textOf(value: unknown): string {
  if (Array.isArray(value)) return value.map(textOf).filter(Boolean).join(', ')
  if (isMap(value)) {
    const shown = Object.entries(value).filter(([name]) => name !== 'id')
    return shown
      .map(([, inner]) => textOf(inner))
      .filter(Boolean)
      .join(' · ')
  }
  if (typeof value === 'number') return String(value)
  if (typeof value !== 'string') return ''
  if (/^\d{4}-\d{2}-\d{2}T\d{2}:/.test(value)) return formatDateTime(value)
  return isIsoDay(value) ? dataPL(value) : (value as string).trim()
}
