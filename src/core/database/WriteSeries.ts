import { DatabaseError, type Data } from './documents'
import { isMap, sameValue } from './storedValues'

const mostItemsSearched = 2_000_000

interface KnownList {
  isOwn: boolean
  /** Of its items, in their order; missing until somebody needs them. */
  keys?: unknown[]
  keySet?: Set<unknown>
}

/**
 * The maps and lists that a series of writes has made itself. It goes on changing those in place, so that many small
 * changes cost no more than one large one.
 */
export class WriteSeries {
  private readonly maps = new WeakSet<object>()
  private readonly lists = new WeakMap<unknown[], KnownList>()
  private itemsSearched = 0

  /** The stored map, or a new one, to be changed. */
  editable(stored: unknown): Data {
    if (isMap(stored) && this.maps.has(stored)) return stored
    const map = isMap(stored) ? { ...stored } : {}
    this.maps.add(map)
    return map
  }

  union(stored: unknown[], items: readonly unknown[]): unknown[] {
    const known = this.lists.get(stored)
    // Mostly one entry is added to a long list, and once: that needs no keys.
    if (!known && items.length === 1) {
      this.lists.set(stored, { isOwn: false })
      const isThere = stored.some((item) => sameValue(item, items[0]))
      return isThere ? stored : this.keep([...stored, items[0]], { isOwn: true })
    }
    const keys = known?.keys ?? stored.map(keyOf)
    const keySet = known?.keySet ?? new Set(keys)
    const list = known?.isOwn ? stored : [...stored]
    for (const item of items) {
      const key = keyOf(item)
      if (keySet.has(key)) continue
      list.push(item)
      keys.push(key)
      keySet.add(key)
    }
    return this.keep(list, { isOwn: true, keys, keySet })
  }

  without(stored: unknown[], items: readonly unknown[]): unknown[] {
    this.itemsSearched += stored.length
    if (this.itemsSearched > mostItemsSearched) throw new DatabaseError('resource-exhausted')
    const keys = this.lists.get(stored)?.keys ?? stored.map(keyOf)
    const removed = new Set(items.map(keyOf))
    const list = stored.filter((_, n) => !removed.has(keys[n]))
    return this.keep(list, { isOwn: true, keys: keys.filter((key) => !removed.has(key)) })
  }

  private keep(list: unknown[], known: KnownList): unknown[] {
    this.lists.set(list, known)
    return list
  }
}

/** Equal values have equal keys. A stored text holds no NUL, so none is taken for a map or a list. */
function keyOf(value: unknown): unknown {
  return typeof value === 'object' && value !== null ? `\0${JSON.stringify(withSortedFields(value))}` : value
}

function withSortedFields(value: unknown): unknown {
  if (typeof value !== 'object' || value === null) return value
  if (Array.isArray(value)) return value.map(withSortedFields)
  const sorted: Data = {}
  for (const name of Object.keys(value).toSorted()) sorted[name] = withSortedFields((value as Data)[name])
  return sorted
}
