import type { Data, Path } from '@/core/database/documents'
import { applyWrite, type Write } from '@/core/database/query'
import type { Answer, Entry, Row } from '@/core/database/wire'
import { isContained } from './entries'
import { pathKey, placeOf } from './keys'
import type { LightCopies } from './types'

/** A document as the answer to an own write gave it. Lists show it until they have heard of that write themselves. */
export interface Result {
  path: Path
  row: Row
  at: number
  /** The row is without data because its writer may not read it, not because it was deleted. */
  isHidden: boolean
}

export interface Unsent {
  entryId: string
  write: Write
}

const mostResultsOfCollection = 2000

/** What this browser has written and the lists may not know yet, by collection key and id. */
export class OwnWrites {
  /** Whatever is read from the server from now on contains all results below this position. */
  position = 0
  private readonly unsent = new Map<string, Map<string, Unsent[]>>()
  private readonly results = new Map<string, Map<string, Result>>()

  constructor(
    private readonly onChange: (collection: string, id: string) => void,
    private readonly lightCopies: readonly LightCopies[] = [],
  ) {}

  unsentOf(collection: string, id: string): readonly Unsent[] {
    return this.unsent.get(collection)?.get(id) ?? []
  }

  resultOf(collection: string, id: string): Result | undefined {
    return this.results.get(collection)?.get(id)
  }

  /** Or in one of which it holds the light copies. */
  hasUnsentIn(collection: string): boolean {
    const copied = this.lightCopies.filter((copies) => pathKey(copies.in) === collection).map(({ of }) => pathKey(of))
    return [collection, ...copied].some((one) => Boolean(this.unsent.get(one)?.size))
  }

  idsIn(collection: string): string[] {
    return [...(this.unsent.get(collection)?.keys() ?? []), ...(this.results.get(collection)?.keys() ?? [])]
  }

  addUnsent(entry: Entry): void {
    for (const write of entry.writes) {
      const [collection, id] = placeOf(write.path)
      documentsOf(this.unsent, collection).set(id, [...this.unsentOf(collection, id), { entryId: entry.id, write }])
      this.onChange(collection, id)
    }
  }

  removeUnsent(entry: Entry): void {
    for (const write of entry.writes) {
      const [collection, id] = placeOf(write.path)
      const others = this.unsentOf(collection, id).filter(({ entryId }) => entryId !== entry.id)
      if (others.length > 0) documentsOf(this.unsent, collection).set(id, others)
      else documentsOf(this.unsent, collection).delete(id)
      this.onChange(collection, id)
    }
  }

  addResults(results: readonly Result[]): void {
    for (const result of results) {
      const [collection, id] = placeOf(result.path)
      const documents = documentsOf(this.results, collection)
      if ((documents.get(id)?.at ?? 0) > result.at) continue
      documents.delete(id)
      documents.set(id, result)
      if (documents.size > mostResultsOfCollection) documents.delete(documents.keys().next().value!)
      this.position = Math.max(this.position, result.at + 1)
      this.onChange(collection, id)
    }
  }

  /** For a write that counts as done before the server could renew the light copies. */
  addToCopies(entry: Entry): void {
    this.addUnsent(this.inCopies(entry))
  }

  /** Until the server's own copies come, those made of its answer stand in for them. */
  settleInCopies(entry: Entry, results: readonly Result[]): void {
    this.addResults(
      results.flatMap((result) => {
        const [id, version, data, contains] = result.row
        return this.copiesOf(result.path).map(({ path, copyOf }): Result => ({
          ...result,
          path,
          row: [id, version, data && copyOf(data), contains],
        }))
      }),
    )
    this.removeUnsent(this.inCopies(entry))
  }

  forgetResults(): void {
    for (const [collection, documents] of this.results) {
      for (const id of documents.keys()) this.onChange(collection, id)
    }
    this.results.clear()
    this.position = 0
  }

  private inCopies(entry: Entry): Entry {
    const writes = entry.writes.flatMap((write) =>
      this.copiesOf(write.path).map(({ path, copyOf }): Write => {
        const isWhole = write.kind === 'create' || write.kind === 'set'
        return isWhole ? { ...write, path, data: copyOf(write.data) } : { ...write, path }
      }),
    )
    return { ...entry, writes }
  }

  private copiesOf(path: Path) {
    const [collection, id] = placeOf(path)
    return this.lightCopies
      .filter((copies) => pathKey(copies.of) === collection)
      .map((copies) => ({ path: [...copies.in, id], copyOf: copies.copyOf }))
  }
}

function documentsOf<V>(collections: Map<string, Map<string, V>>, collection: string): Map<string, V> {
  const documents = collections.get(collection) ?? new Map<string, V>()
  collections.set(collection, documents)
  return documents
}

export function resultsOf(entry: Entry, answer: Answer): Result[] {
  if ('code' in answer) return []
  const deleted = new Set(entry.writes.filter(({ kind }) => kind === 'delete').map(({ path }) => pathKey(path)))
  return answer.rows.map(([path, row]) => ({
    path,
    row,
    at: answer.at,
    isHidden: !row[2] && !deleted.has(pathKey(path)),
  }))
}

/** A document with the writes laid over it that it lacks. Undefined while too little is known of it to tell. */
export function withUnsent(
  row: Row | undefined,
  unsent: readonly Unsent[],
  now: number | null,
): Data | null | undefined {
  let data = row?.[2]
  for (const { entryId, write } of unsent) {
    const needsDocument = write.kind === 'update' || write.kind === 'merge'
    if (isContained(entryId, row?.[3]) || (needsDocument && data === undefined)) continue
    // A write that does not fit what is known here changes nothing on screen: the server decides.
    const fits = write.kind === 'update' ? data : write.kind !== 'create' || !data
    if (fits) data = applyWrite(data ?? null, write, now)
  }
  return data
}
