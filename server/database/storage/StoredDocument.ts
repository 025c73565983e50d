import { documentId, type Data } from '@/core/database/documents'
import { passes, type Filter } from '@/core/database/filters'
import { idKey, type Keys } from '@/core/database/sortKeys'
import { reviveTimes } from '@/core/database/storedValues'
import type { Address } from './address'

/** A row of `documents`. Its data stays text for as long as nobody needs to look inside. */
export interface StoredDocument {
  id: string
  version: number
  keys: Keys
  data: string
  /** JSON: the ids of the latest writes from browsers that it contains. */
  marks: string | null
}

/** A committed change: the keys before it, and the document after it or in a later state. */
export interface Change extends Address {
  xid: number
  version: number
  oldKeys: Keys | null
  document: StoredDocument | null
}

export function parseData(text: string): Data {
  const data = JSON.parse(text) as Data
  return text.includes('"$time"') ? reviveTimes(data) : data
}

const escapes: string[] = []

/** The same JSON, with every other character written as its escape. */
export function inAscii(json: string): string {
  return json.replace(/[\u0080-\uffff]/g, (character) => {
    const code = character.charCodeAt(0)
    return (escapes[code] ??= `\\u${code.toString(16).padStart(4, '0')}`)
  })
}

export function keysPass(filter: Filter, id: string, keys: Keys | null | undefined): boolean {
  return !!keys && passes(filter, (field) => (field === documentId ? idKey(id) : keys[field]))
}
