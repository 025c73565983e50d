// The only way from a stored document to a reader, so that none gets round the trimming.
import type { Stored } from '@/core/database/documents'
import { keysPass, parseData, type StoredDocument } from '../storage/StoredDocument'
import { takeTurns } from '../takeTurns'
import type { Trim } from './Selection'

export function copyFor(trim: Trim | null, document: StoredDocument): StoredDocument {
  if (!trim || !keysPass(trim.appliesTo, document.id, document.keys)) return document
  return { ...document, data: JSON.stringify(trim.copy(parseData(document.data), document.id)), marks: null }
}

export function recordOf<T>({ id, data }: StoredDocument): Stored<T> {
  return Object.assign(parseData(data), { id }) as Stored<T>
}

/** What is long is read in turns with whoever else waits. */
export async function recordsOf<T>(documents: readonly StoredDocument[]): Promise<Stored<T>[]> {
  const records: Stored<T>[] = []
  const turn = takeTurns()
  for (const document of documents) {
    records.push(recordOf<T>(document))
    await turn()
  }
  return records
}

/** A `Row` as JSON, without parsing the data. */
export function rowText({ id, version, data, marks }: StoredDocument): string {
  return `[${JSON.stringify(id)},${version},${data}${marks ? `,${marks}` : ''}]`
}

export function missingRowText(id: string, version: number): string {
  return JSON.stringify([id, version, null])
}
