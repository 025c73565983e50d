import { DatabaseError, type Data } from './documents'
import { isMap, sameValue } from './storedValues'

const mostItemsSearched = 2_000_000

/**
 * The maps and lists that a series of writes has made itself. It goes on changing those in place, so that many small
 * changes cost no more than one large one.
 */
export class WriteSeries {
  private readonly maps = new WeakSet<object>()
  /** With the keys of their items, once somebody has asked for them. */
  private readonly lists = new WeakMap<unknown[], Set<unknown> | null>()
  private readonly keys = new WeakMap<object, string>()
  private itemsSearched = 0

  /** The stored map, or a new one, to be changed. */
  editable(stored: unknown): Data {
    if (isMap(stored) && this.maps.has(stored)) return stored
    const map = isMap(stored) ? { ...stored } : {}
    this.maps.add(map)
    return map
  }

  union(stored: unknown[], items: readonly unknown[]): unknown[] {
    const isOwn = this.lists.has(stored)
    if (!isOwn && items.length === 1) {
      if (stored.some((item) => sameValue(item, items[0]))) return stored
      return this.own([...stored, items[0]])
    }
    const list = isOwn ? stored : [...stored]
    const known = this.lists.get(stored) ?? new Set(stored.map((item) => this.keyOf(item)))
    for (const item of items) {
      const key = this.keyOf(item)
      if (!known.has(key)) list.push(item)
      known.add(key)
    }
    return this.own(list, known)
  }

  without(stored: unknown[], items: readonly unknown[]): unknown[] {
    this.itemsSearched += stored.length
    if (this.itemsSearched > mostItemsSearched) throw new DatabaseError('resource-exhausted')
    const removed = new Set(items.map((item) => this.keyOf(item)))
    return this.own(stored.filter((item) => !removed.has(this.keyOf(item))))
  }

  private own(list: unknown[], keys: Set<unknown> | null = null): unknown[] {
    this.lists.set(list, keys)
    return list
  }

  /** Equal values have equal keys. A stored text holds no NUL, so none is taken for a map or a list. */
  private keyOf(value: unknown): unknown {
    if (typeof value !== 'object' || value === null) return value
    const key = this.keys.get(value) ?? `\0${JSON.stringify(value, withSortedFields)}`
    this.keys.set(value, key)
    return key
  }
}

function withSortedFields(_name: string, value: unknown): unknown {
  return isMap(value) ? Object.fromEntries(Object.entries(value).toSorted(([a], [b]) => (a < b ? -1 : 1))) : value
}
