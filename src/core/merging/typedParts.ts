import { isMap, sameValue } from '../database/storedValues'

interface TypedRow {
  id: string | number
  /** Missing where it was taken out. */
  typed?: TypedPart
}

/** What somebody has typed into a form: a whole value, some fields of a record, or rows of a list. */
export type TypedPart = { value: unknown } | { fields: Record<string, TypedPart> } | { rows: TypedRow[] }

type Row = Record<string, unknown> & Pick<TypedRow, 'id'>

function areRows(list: unknown): list is Row[] {
  return Array.isArray(list) && list.every((item) => isMap(item) && ['string', 'number'].includes(typeof item.id))
}

/** Holds nothing of what is as it was. */
export function typedPart(opened: unknown, edited: unknown): TypedPart {
  if (isMap(opened) && isMap(edited)) {
    const changed = Object.entries(edited).filter(([name, value]) => !sameValue(value, opened[name]))
    return { fields: Object.fromEntries(changed.map(([name, value]) => [name, typedPart(opened[name], value)])) }
  }
  if (!areRows(opened) || !areRows(edited)) return { value: edited ?? null }
  const before = new Map(opened.map((row) => [row.id, row]))
  const changed = edited.filter((row) => !sameValue(row, before.get(row.id)))
  const left = new Set(edited.map(({ id }) => id))
  const takenOut = opened.filter(({ id }) => !left.has(id))
  return {
    rows: [
      ...changed.map((row) => ({ id: row.id, typed: typedPart(before.get(row.id), row) })),
      ...takenOut.map(({ id }) => ({ id })),
    ],
  }
}

/** Lays it over what is stored by now. A change in a row that somebody has taken away meanwhile is left out. */
export function withTypedPart(part: TypedPart, now: unknown): unknown {
  if ('value' in part) return part.value
  if ('fields' in part) {
    const record = isMap(now) ? now : {}
    const typed = Object.entries(part.fields).map(([name, field]) => [name, withTypedPart(field, record[name])])
    return { ...record, ...Object.fromEntries(typed) }
  }
  const stored = areRows(now) ? now : []
  const changed = new Map(part.rows.map((row) => [row.id, row]))
  const left = stored.flatMap((row) => {
    const own = changed.get(row.id)
    if (!own) return row
    return own.typed ? withTypedPart(own.typed, row) : []
  })
  const known = new Set(stored.map(({ id }) => id))
  const added = part.rows.flatMap(({ id, typed }) => (typed && 'value' in typed && !known.has(id) ? typed.value : []))
  return [...left, ...added]
}
