/*
 * Turns a query and what its reader may see into one `Selection`, from which `selectionSql.ts`
 * builds its SQL. The query becomes a filter, and the rule is shortened by what that filter
 * already fixes. For a single document the two stay apart; for a list they are joined.
 */
import { DatabaseError, documentId, where, type Order } from '@/core/database/documents'
import { joinFilters, toFilter, type Filter } from '@/core/database/filters'
import type { Query } from '@/core/database/query'
import { checkPath } from '@/core/database/writes'
import type { Trimming } from '../contract'
import { collectionText } from '../storage/address'
import { fieldsOf, type Layouts } from '../storage/Layouts'
import { given } from './given'

export type Trim = Omit<Trimming, 'appliesTo'> & { appliesTo: Filter }

/** What one reader gets of one collection. */
export interface Sight {
  rule: Filter
  trim: Trim | null
}

export const fullSight: Sight = { rule: true, trim: null }

/** A query and the reader's rights in one. */
export interface Selection {
  collection: string
  scopeSql: string
  filter: Filter
  order?: Order
  limit?: number
  /** A selected document that fails this refuses the whole query. */
  required: Filter
  trim: Trim | null
}

/** Throws `permission-denied` when the reader can plainly get nothing, or would learn something of a hidden field. */
export function select(layouts: Layouts, query: Query, sight: Sight): Selection {
  if (sight.rule === false) throw new DatabaseError('permission-denied')
  const collection = collectionText(checkPath(query.collection, 'collection'))
  const asked = layouts.checked(collection, askedFilter(query))
  const rule = given(asked, sight.rule)
  const common = { collection, scopeSql: layouts.scopeSql(collection), trim: trimOf(asked, sight.trim) }
  // The rule stays out of the filter here, so a document that breaks it refuses the query instead
  // of looking as if it did not exist.
  if (query.id !== undefined) return { ...common, filter: asked, required: rule }

  if (rule === false || common.trim?.hiddenFields.some((hidden) => reveals(asked, hidden))) {
    throw new DatabaseError('permission-denied')
  }
  const { order, limit } = query
  return { ...common, filter: joinFilters('and', [asked, rule]), order, limit, required: true }
}

/**
 * An order counts as a condition: documents without that field drop out, and `reveals` also
 * notices a hidden field that is only sorted by.
 */
export function askedFilter({ id, order, where: condition }: Query): Filter {
  if (id !== undefined) return toFilter(where(documentId, '==', id))
  return joinFilters('and', [toFilter(condition), order ? { op: 'exists', field: order.orderBy } : true])
}

function trimOf(asked: Filter, trim: Trim | null): Trim | null {
  // False when the query's equalities rule out every document the trim is for; the selection then
  // carries no trim.
  const appliesTo = trim !== null && given(asked, trim.appliesTo)
  return trim && appliesTo ? { ...trim, appliesTo } : null
}

/**
 * Parents and children of a hidden field count too. With `a.b` hidden, `a` and `a.b.c` reveal it,
 * while the added dot keeps `a.bc` apart.
 */
function reveals(asked: Filter, hidden: string): boolean {
  return fieldsOf(asked).some((field) => `${field}.`.startsWith(`${hidden}.`) || hidden.startsWith(`${field}.`))
}
