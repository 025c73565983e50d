import { isMap, sameValue } from '../database/storedValues'

interface TypedRow {
  id: string | number
  /** Missing where the row is as it was. */
  typed?: TypedPart
  isGone?: boolean
}

/** What somebody has typed into a form: a whole value, some fields of a record, or rows of a list. */
export type TypedPart = { value: unknown } | { fields: Record<string, TypedPart> } | { rows: TypedRow[] }

type Row = Record<string, unknown> & Pick<TypedRow, 'id'>

function areRows(list: unknown): list is Row[] {
  return Array.isArray(list) && list.every((item) => isMap(item) && ['string', 'number'].includes(typeof item.id))
}

/** Holds nothing of what is as it was, but the ids of a list's rows. */
export function typedPart(opened: unknown, edited: unknown): TypedPart {
  if (isMap(opened) && isMap(edited)) {
    const changed = Object.entries(edited).filter(([name, value]) => !sameValue(value, opened[name]))
    return { fields: Object.fromEntries(changed.map(([name, value]) => [name, typedPart(opened[name], value)])) }
  }
  if (!areRows(opened) || !areRows(edited)) return { value: edited ?? null }
  const before = new Map(opened.map((row) => [row.id, row]))
  const rows = edited.map((row): TypedRow => {
    const { id } = row
    return sameValue(row, before.get(id)) ? { id } : { id, typed: typedPart(before.get(id), row) }
  })
  const left = new Set(edited.map(({ id }) => id))
  return { rows: [...rows, ...opened.flatMap(({ id }) => (left.has(id) ? [] : { id, isGone: true }))] }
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
  const known = new Map(part.rows.map((row) => [row.id, row]))
  const rows = part.rows.flatMap(({ id, typed, isGone }) => {
    const row = stored.find((one) => one.id === id)
    if (isGone || !(row || (typed && 'value' in typed))) return []
    return typed ? withTypedPart(typed, row) : row
  })
  return [...rows, ...stored.filter(({ id }) => !known.has(id))]
}
