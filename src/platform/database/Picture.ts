import type { Data, Stored } from '@/core/database/documents'
import { compareRanks, fitsQuery, rankOf, reviveTimes, sameValue, type Query, type Rank } from '@/core/database/query'
import type { Row } from '@/core/database/wire'
import { pathKey } from './keys'
import { withUnsent, type OwnWrites, type Unsent } from './OwnWrites'
import { newestRow, type ConfirmedList } from './rows'
import type { RecordChange } from './types'

export interface Surroundings {
  readonly ownWrites: OwnWrites
  /** The latest that any open list or any answer says of a document. */
  rowInMemory(collection: string, id: string): Row | undefined
}

interface Item extends Rank {
  data: Data
  record: Stored<Data>
}

/** More changes than this are sorted in at once, not one by one. */
const fewChanges = 50

/** A list as the person sees it: what the server has confirmed, own writes laid over it, in order. */
export class Picture {
  private readonly collection: string
  private readonly items = new Map<string, Item>()
  private sorted: Item[] = []
  private readonly outdated = new Set<string>()
  private readonly shownFromResults = new Set<string>()
  private readonly changedByUnsent = new Set<string>()

  constructor(
    private readonly query: Query,
    private readonly confirmed: ConfirmedList,
    private readonly surroundings: Surroundings,
  ) {
    this.collection = pathKey(query.collection)
    for (const id of [...confirmed.rows.keys(), ...surroundings.ownWrites.idsIn(this.collection)]) this.touch(id)
  }

  get hasPendingWrites(): boolean {
    return this.changedByUnsent.size > 0
  }

  get isEmpty(): boolean {
    return this.sorted.length === 0
  }

  records(): Stored<Data>[] {
    return this.sorted.slice(0, this.query.limit).map((item) => item.record)
  }

  /** All that it holds of its records. */
  *held(): Iterable<Data> {
    for (const { data, record } of this.items.values()) yield* [data, record]
  }

  /** Says whether the document can matter here. */
  touch(id: string): boolean {
    const matters = this.query.id === undefined || this.query.id === id
    if (matters) this.outdated.add(id)
    return matters
  }

  /** After the list's position has moved. Says whether that can change anything. */
  touchResults(): boolean {
    for (const id of this.shownFromResults) this.outdated.add(id)
    return this.shownFromResults.size > 0
  }

  /** Works in what was touched. */
  update(): RecordChange<Data>[] {
    if (this.query.limit === undefined) return this.rearrange()
    const before = this.records()
    this.rearrange()
    return difference(before, this.records())
  }

  private rearrange(): RecordChange<Data>[] {
    const changes: RecordChange<Data>[] = []
    const leaving: Item[] = []
    const coming: Item[] = []
    for (const id of this.outdated) {
      const before = this.items.get(id)
      const now = this.itemOf(id, before)
      if (now === before) continue
      if (before) leaving.push(before)
      if (now) {
        coming.push(now)
        this.items.set(id, now)
      } else if (before) {
        this.items.delete(id)
        changes.push({ kind: 'removed', record: before.record })
      }
    }
    this.outdated.clear()

    const replaced = new Map(leaving.map((item) => [item.id, item.record]))
    for (const { id, record } of coming.sort(this.compare)) {
      if (replaced.get(id) !== record) changes.push({ kind: replaced.has(id) ? 'modified' : 'added', record })
    }
    this.sortIn(leaving, coming)
    return changes
  }

  private sortIn(leaving: Item[], coming: Item[]): void {
    if (leaving.length + coming.length > fewChanges) {
      const gone = new Set(leaving)
      this.sorted = [...this.sorted.filter((item) => !gone.has(item)), ...coming].sort(this.compare)
      return
    }
    for (const item of leaving) this.sorted.splice(this.placeFor(item), 1)
    for (const item of coming) this.sorted.splice(this.placeFor(item), 0, item)
  }

  private placeFor(item: Item): number {
    let low = 0
    let high = this.sorted.length
    while (low < high) {
      const middle = (low + high) >> 1
      if (this.compare(this.sorted[middle], item) < 0) low = middle + 1
      else high = middle
    }
    return low
  }

  private readonly compare = (a: Rank, b: Rank): number => compareRanks(this.query, a, b)

  private itemOf(id: string, before: Item | undefined): Item | undefined {
    const row = this.answeredRow(id)
    const unsent = this.surroundings.ownWrites.unsentOf(this.collection, id)
    this.changedByUnsent.delete(id)
    if (unsent.length === 0) return row?.[2] ? this.item(id, row[2], row[2], before) : undefined

    const base = this.baseForUnsent(id, row)
    const item = this.itemWithUnsent(id, base, unsent, before)
    if (item || row?.[2]) this.changedByUnsent.add(id)
    return item
  }

  /** The list's own row, or the answer to an own write that the list has yet to hear of. */
  private answeredRow(id: string): Row | undefined {
    const own = this.confirmed.rows.get(id)
    const result = this.surroundings.ownWrites.resultOf(this.collection, id)
    this.shownFromResults.delete(id)
    if (!result || result.at < (this.confirmed.mark?.position ?? 0)) return own
    const [, version, data, contains] = result.row
    // A single document that may not be read any more is about to be refused, and must not look missing until then.
    if ((own && version > 0 && own[1] >= version) || (result.isHidden && this.query.id !== undefined)) return own
    this.shownFromResults.add(id)
    return data && fitsQuery(this.query, data, id) ? result.row : [id, version, null, contains]
  }

  private baseForUnsent(id: string, row: Row | undefined): Row | undefined {
    if (row?.[2]) return row
    const absent: Row | undefined = row ?? (this.confirmed.mark ? [id, 0, null] : undefined)
    if (absent && this.query.id !== undefined) return absent
    // A record that the write moves here lies in another list so far.
    return newestRow([absent, this.surroundings.rowInMemory(this.collection, id)])
  }

  private itemWithUnsent(
    id: string,
    base: Row | undefined,
    unsent: readonly Unsent[],
    before?: Item,
  ): Item | undefined {
    const data = withUnsent(base, unsent, null)
    // A time that the server has yet to write reads as null, but will be later than all others.
    const expected = withUnsent(base, unsent, endOfTime)
    const fits = data && expected && fitsQuery(this.query, expected, id)
    return fits ? this.item(id, data, expected, before) : undefined
  }

  private item(id: string, data: Data, rankedBy: Data, before: Item | undefined): Item {
    const { key } = rankOf(this.query, rankedBy, id)
    if (before && sameValue(before.data, data)) return key === before.key ? before : { ...before, key }
    return { id, key, data, record: { ...reviveTimes(data), id } }
  }
}

const endOfTime = 8.64e15

function difference(before: Stored<Data>[], now: Stored<Data>[]): RecordChange<Data>[] {
  const earlier = new Map(before.map((record) => [record.id, record]))
  const ids = new Set(now.map(({ id }) => id))
  return [
    ...before.filter(({ id }) => !ids.has(id)).map((record) => ({ kind: 'removed' as const, record })),
    ...now
      .filter((record) => earlier.get(record.id) !== record)
      .map((record) => ({ kind: earlier.has(record.id) ? ('modified' as const) : ('added' as const), record })),
  ]
}
