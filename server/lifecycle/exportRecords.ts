// Gathers what each collection's rule gives to the copy of a client's or of an office's data.
import type { Condition, Data, Path, Stored } from '@/core/database/documents'
import { allRules, rulesUnder } from '../access/allRules'
import type { CollectionRules } from '../access/rulesFor'
import { inPages } from '../database/inPages'
import type { Documents } from '../database/contract'
import { anyId, patternSegments } from '../database/matchesPattern'
import type { ClientExport } from './lifecycle'

interface Request {
  documents: Documents
  export: 'inClientExport' | 'inOfficeExport'
  /** Those about the client, or of the office. */
  rows: Condition
  /** Who asks for a client's export. */
  readerUid?: string
}

export async function* exportedLists(
  request: Request,
): AsyncGenerator<{ name: string; collection: Path; records: AsyncIterable<object> }> {
  for (const rules of allRules) {
    const exported = listIn(request, rules)
    if (!exported || rules.collection.includes(anyId)) continue
    const collection = patternSegments(rules.collection)
    yield { name: exported.as, collection, records: copies(request, rules, collection, request.rows) }
  }
}

function listIn(request: Request, { lifecycle }: CollectionRules): ClientExport | null {
  const exported = lifecycle[request.export]
  return typeof exported === 'object' ? exported : null
}

export async function gathered<Item>(items: AsyncIterable<Item>): Promise<Item[]> {
  const all: Item[] = []
  for await (const item of items) all.push(item)
  return all
}

async function* copies(
  request: Request,
  rules: CollectionRules,
  collection: Path,
  rows: Condition,
): AsyncGenerator<object> {
  const exported = listIn(request, rules)
  const parts = rulesUnder(rules).filter((part) => listIn(request, part))
  for await (const record of inPages<Data>(request.documents, collection, rows)) {
    const copy = exported?.copy?.(record, request.readerUid ?? '') ?? record
    yield parts.length > 0 ? { ...copy, ...(await partsOf(request, parts, collection, record)) } : copy
  }
}

async function partsOf(request: Request, parts: CollectionRules[], collection: Path, record: Stored<Data>) {
  const lists: Record<string, object[]> = {}
  for (const part of parts) {
    const { as, isFor } = listIn(request, part)!
    if (isFor && !isFor(record, request.readerUid ?? '')) continue
    const name = patternSegments(part.collection).at(-1)!
    lists[as] = await gathered(copies(request, part, [...collection, record.id, name], true))
  }
  return lists
}
