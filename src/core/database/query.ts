// What a query means, for the browser and the server alike.
import { allOf, type Condition, type Constraint, type Order, type Path } from './documents'
import { passes, toFilter, type Filter } from './filters'
import { compareKeys, keyAt } from './sortKeys'

export { reviveTimes, sameValue } from './storedValues'
export { applyWrite, collectWrites, type Write } from './writes'

export interface Query {
  collection: Path
  where: Condition
  /** Documents that lack the field are left out. */
  order?: Order
  limit?: number
  /** One document. Unlike a list, it is refused when the document exists and may not be read. */
  id?: string
}

/** Of several orders or limits the last holds. */
export function toQuery(collection: Path, constraints: readonly Constraint[] = []): Query {
  const conditions: Condition[] = []
  const query: Query = { collection, where: true }
  for (const constraint of constraints) {
    if (typeof constraint === 'boolean' || 'op' in constraint) conditions.push(constraint)
    else if ('limit' in constraint) query.limit = constraint.limit
    else query.order = constraint
  }
  query.where = conditions.length > 1 ? allOf(...conditions) : (conditions[0] ?? true)
  return query
}

export function documentQuery(path: Path): Query {
  return { collection: path.slice(0, -1), where: true, id: path.at(-1) }
}

const filters = new WeakMap<object, Filter>()

export function matches(condition: Condition, data: object, id: string): boolean {
  if (typeof condition === 'boolean') return condition
  const filter = filters.get(condition) ?? toFilter(condition)
  filters.set(condition, filter)
  return passes(filter, (field) => keyAt(data, field, id))
}

/** Whether a document of the query's collection belongs to its list, the limit apart. */
export function fitsQuery(query: Query, data: object, id: string): boolean {
  if (query.id !== undefined) return query.id === id
  if (query.order && keyAt(data, query.order.orderBy, id) === undefined) return false
  return matches(query.where, data, id)
}

/** A document's place in a list. Work it out once a document, not once a comparison. */
export interface Rank {
  key: string
  id: string
}

export function rankOf({ order }: Query, data: object, id: string): Rank {
  const key = (order && keyAt(data, order.orderBy, id)) ?? ''
  // A list is ordered by the text that PostgreSQL makes of it.
  return { key: Array.isArray(key) ? `[${key.map((item) => JSON.stringify(item)).join(', ')}]` : key, id }
}

/** Ties go by id, in the direction of the order. */
export function compareRanks({ order }: Query, a: Rank, b: Rank): number {
  const ascending = compareKeys(a.key, b.key) || compareKeys(a.id, b.id)
  return order?.direction === 'desc' ? -ascending : ascending
}
