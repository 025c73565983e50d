import { escapeLiteral } from 'pg'
import { documentId } from '@/core/database/documents'
import type { Filter } from '@/core/database/filters'
import { invalidArgument } from '@/core/database/storedValues'
import type { CollectionLayout, CollectionPattern } from '../contract'
import { anyId, patternSegments } from '../matchesPattern'
import { collectionText } from './address'

export interface Layout extends Required<Omit<CollectionLayout, 'collection'>> {
  /** The collection as the table names it, with asterisks where it stands for many. */
  pattern: string
  /** Only with asterisks. */
  expression: RegExp | null
  /** Its rows in SQL. A partial index is used only by a query that repeats this word for word. */
  scopeSql: string
}

export class Layouts {
  readonly all: Layout[]
  private readonly byPattern = new Map<string, Layout>()
  private readonly withAsterisks: Layout[]

  /** Several layouts of one collection add up. */
  constructor(layouts: readonly CollectionLayout[]) {
    for (const { collection, keys, indexes = [], listIndexes = [], isReadInBulk = false } of layouts) {
      const pattern = collectionText(patternSegments(collection))
      const layout = this.byPattern.get(pattern) ?? emptyLayout(pattern)
      this.byPattern.set(pattern, {
        ...layout,
        keys: [...new Set([...layout.keys, ...keys, ...indexes.flat(), ...listIndexes])]
          .filter((name) => name !== documentId)
          .toSorted(),
        indexes: [...layout.indexes, ...indexes],
        listIndexes: [...layout.listIndexes, ...listIndexes],
        isReadInBulk: layout.isReadInBulk || isReadInBulk,
      })
    }
    this.all = [...this.byPattern.values()]
    this.withAsterisks = this.all.filter((layout) => layout.expression)
  }

  keysOf(collection: string): readonly string[] {
    return this.find(collection)?.keys ?? []
  }

  isReadInBulk(collection: string): boolean {
    return this.find(collection)?.isReadInBulk ?? false
  }

  scopeSql(collection: string): string {
    const layout = this.find(collection)
    const own = `collection = ${escapeLiteral(collection)}`
    return layout?.expression ? `${own} and ${layout.scopeSql}` : own
  }

  /** A field without a stored key would read as missing, and "is not" would then let everything through. */
  checked(collection: string, filter: Filter): Filter {
    const keys = this.keysOf(collection)
    const unknown = fieldsOf(filter).find((field) => field !== documentId && !keys.includes(field))
    if (unknown !== undefined) throw invalidArgument(`"${unknown}" is not a key of ${collection}`)
    return filter
  }

  private find(collection: string): Layout | undefined {
    return this.byPattern.get(collection) ?? this.withAsterisks.find(({ expression }) => expression?.test(collection))
  }
}

export function fieldsOf(filter: Filter): string[] {
  if (typeof filter === 'boolean') return []
  if ('field' in filter) return [filter.field]
  return filter.op === 'not' ? fieldsOf(filter.part) : filter.parts.flatMap(fieldsOf)
}

/** The documents that a rule's or follower's pattern stands for, in SQL. */
export function scopeSqlOf(collection: CollectionPattern): string {
  return emptyLayout(collectionText(patternSegments(collection))).scopeSql
}

function emptyLayout(pattern: string): Layout {
  const segments = pattern.split('/')
  const source = `^${segments.map((part) => (part === anyId ? '[^/]+' : part.replace(/[^\w]/g, '\\$&'))).join('/')}$`
  const scope = segments.includes(anyId)
    ? { expression: new RegExp(source), scopeSql: `collection ~ ${escapeLiteral(source)}` }
    : { expression: null, scopeSql: `collection = ${escapeLiteral(pattern)}` }
  return { pattern, keys: [], indexes: [], listIndexes: [], isReadInBulk: false, ...scope }
}
