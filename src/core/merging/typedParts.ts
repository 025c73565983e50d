import { isMap, sameValue } from '../database/storedValues'
import { isIsoDay } from '../time/days'
import { dataPL } from '../time/formatDates'
import { mergeLines } from './mergeLines'

interface TypedRow {
  id: string | number
  /** Missing where it was taken out. */
  typed?: TypedPart
  /** The row that was taken out. */
  over?: unknown
}

/**
 * What somebody has typed into a form: a whole value with the one that it replaced, some fields of a record, or rows of a
 * list. Earlier versions kept no `over`, so that only what is empty takes it.
 */
export type TypedPart =
  | { value: unknown; over?: unknown }
  | { fields: Record<string, TypedPart> }
  | { rows: TypedRow[] }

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
  if (!areRows(opened) || !areRows(edited)) return { value: edited ?? null, over: opened ?? null }
  const before = new Map(opened.map((row) => [row.id, row]))
  const changed = edited.filter((row) => !sameValue(row, before.get(row.id)))
  const left = new Set(edited.map(({ id }) => id))
  const takenOut = opened.filter(({ id }) => !left.has(id))
  return {
    rows: [
      ...changed.map((row) => ({ id: row.id, typed: typedPart(before.get(row.id), row) })),
      ...takenOut.map((row) => ({ id: row.id, over: row })),
    ],
  }
}

/** Of these both versions stay. A form may also be one such text. */
const notes = ['notes', 'message', 'content', '']

/** A form shows an empty text or list where nothing is stored. */
const isSame = (a: unknown, b: unknown) => sameValue(filled(a), filled(b))

function filled(value: unknown): unknown {
  if (Array.isArray(value)) return value.length > 0 ? value.map(filled) : null
  if (!isMap(value)) return value === '' || value === undefined ? null : value
  const fields = Object.entries(value).map(([name, field]) => [name, filled(field)] as const)
  return Object.fromEntries(fields.filter(([, field]) => field !== null))
}

interface Restored {
  values: unknown
  /** In words, whatever had to give way. */
  lost: string
}

/**
 * Lays it over what is stored by now. What somebody has changed or taken away since stays so, and the words typed there are
 * `lost`; but a form of something new (`isNew`) gets all of them back.
 */
export function withTypedPart(part: TypedPart, now: unknown, { isNew = false } = {}): Restored {
  const lost: TypedPart[] = []

  function laid(own: TypedPart, stands: unknown, name = ''): unknown {
    if ('fields' in own) {
      const record = isMap(stands) ? stands : {}
      const typed = Object.entries(own.fields).map(([field, value]) => [field, laid(value, record[field], field)])
      return { ...record, ...Object.fromEntries(typed) }
    }
    if ('rows' in own) return withRows(own.rows, areRows(stands) ? stands : [])
    const { value, over } = own
    if (isNew || isSame(stands, over) || isSame(stands, value)) return value
    const texts = [over ?? '', value, stands]
    if (notes.includes(name) && texts.every((text) => typeof text === 'string')) {
      return mergeLines(...(texts as [string, string, string]))
    }
    lost.push(own)
    return stands
  }

  function withRows(rows: readonly TypedRow[], stored: readonly Row[]): Row[] {
    const changed = new Map(rows.map((row) => [row.id, row]))
    const left = stored.flatMap((row) => {
      const own = changed.get(row.id)
      if (!own) return row
      // One that he has added is stored by now.
      if (own.typed) return laid('value' in own.typed ? typedPart({}, own.typed.value) : own.typed, row) as Row
      return isNew || isSame(row, own.over) ? [] : row
    })
    const known = new Set(stored.map(({ id }) => id))
    const others = rows.flatMap(({ id, typed }) => (typed && !known.has(id) ? typed : []))
    lost.push(...others.filter((typed) => !('value' in typed)))
    return [...left, ...others.flatMap((typed) => ('value' in typed ? (typed.value as Row) : []))]
  }

  const values = laid(part, now)
  return { values, lost: typedWords(...lost) }
}

/** "id", "leadId", "bossUid": what stands there is for no person to read. */
const isNameOfId = (field: string) => /^id$|Id$|Uid$/.test(field)

const isIdOrColour = (text: string) => /^(#[\da-f]+|[\da-f]{8}(-[\da-f]{4}){3}-[\da-f]{12})$/.test(text)

const listedWord = /^[a-z_]+$/

/** What somebody has chosen from a list is stored as such a word. It takes the place of another one, and of no text. */
const isChoice = (text: string, over: unknown) =>
  listedWord.test(text) && (typeof over !== 'string' || listedWord.test(over))

function wordsOf(value: unknown, over?: unknown): string[] {
  if (isMap(value)) return wordsOf(Object.entries(value).map(([name, inner]) => !isNameOfId(name) && inner))
  if (Array.isArray(value)) return value.flatMap((item) => wordsOf(item))
  const text = typeof value === 'string' ? value.trim() : ''
  if (!text || isIdOrColour(text) || isChoice(text, over)) return []
  return [isIsoDay(text) ? dataPL(text) : text]
}

/** For a person to read and copy. */
export function typedWords(...parts: readonly (TypedPart | undefined)[]): string {
  const words = parts.flatMap((part): string[] => {
    if (!part) return []
    if ('fields' in part)
      return Object.entries(part.fields).map(([name, field]) => (isNameOfId(name) ? '' : typedWords(field)))
    if ('rows' in part) return part.rows.map(({ typed }) => typedWords(typed))
    return wordsOf(part.value, part.over)
  })
  return [...new Set(words.filter(Boolean))].join('\n')
}
