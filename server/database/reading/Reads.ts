import {
  allOf,
  DatabaseError,
  documentId,
  where,
  type Condition,
  type Constraint,
  type FilterValue,
  type Path,
} from '@/core/database/documents'
import { joinFilters, toFilter, type Filter } from '@/core/database/filters'
import { toQuery, type Query } from '@/core/database/query'
import { isMap, ownField } from '@/core/database/storedValues'
import { checkPath } from '@/core/database/writes'
import type { Reader, Rights } from '../contract'
import { addressOf, collectionText } from '../storage/address'
import { DocumentLoader } from '../storage/DocumentLoader'
import type { Layouts } from '../storage/Layouts'
import { holdsPostings, listPostings } from '../storage/postings'
import type { Sql } from '../storage/sql'
import { keysPass, parseData, type StoredDocument } from '../storage/StoredDocument'
import { copyFor, recordOf, recordsOf } from './copies'
import { fullSight, select, type Selection, type Sight } from './Selection'
import { countDocuments, measureDocuments, selectDocuments } from './selectionSql'

const mostSightsKept = 200

/** Reads that happen once. They give the copies that the reader may have; null for rights is the server itself. */
export class Reads {
  readonly loader: DocumentLoader
  private readonly sights = new WeakMap<Rights, Map<string, Sight>>()

  constructor(
    readonly sql: Sql,
    readonly layouts: Layouts,
  ) {
    this.loader = new DocumentLoader(sql)
  }

  reader(rights: Rights | null): Reader {
    return {
      find: async <T>(path: Path) => {
        const document = await this.get(rights, path)
        return document && recordOf<T>(document)
      },
      list: async <T>(collection: Path, constraints?: readonly Constraint[]) =>
        recordsOf<T>(await this.list(rights, toQuery(collection, constraints))),
    }
  }

  async get(rights: Rights | null, path: Path): Promise<StoredDocument | null> {
    const document = await this.loader.load(addressOf(checkPath(path, 'document')))
    if (!rights) return document
    await this.checkReadable(rights, path, document, this.reader(null))
    return document && copyFor(this.sight(rights, path.slice(0, -1)).trim, document)
  }

  async list(rights: Rights | null, query: Query): Promise<StoredDocument[]> {
    const selection = await this.selectionOnce(rights, query)
    if (holdsPostings(query.collection)) return listPostings(this.sql, query.collection, query.limit)
    return (await selectDocuments(this.sql, selection)).map((document) => copyFor(selection.trim, document))
  }

  async ids(rights: Rights | null, query: Query): Promise<string[]> {
    const rows = await selectDocuments(this.sql, await this.selectionOnce(rights, query), 'id')
    return rows.map(({ id }) => id)
  }

  async bytes(rights: Rights | null, query: Query): Promise<number> {
    return (await measureDocuments(this.sql, await this.selectionOnce(rights, query))).bytes
  }

  private async selectionOnce(rights: Rights | null, query: Query): Promise<Selection> {
    let sight = this.sight(rights, query.collection)
    if (rights && sight.rule !== true) {
      const wider = await rights.readOnce(query.collection, query.where, this.reader(null))
      sight = { ...sight, rule: joinFilters('or', [sight.rule, this.filter(query.collection, wider)]) }
    }
    return select(this.layouts, query, sight)
  }

  async count(rights: Rights | null, query: Query): Promise<number> {
    const rule = rights ? this.filter(query.collection, rights.count(query.collection)) : true
    return countDocuments(this.sql, select(this.layouts, query, { ...this.sight(rights, query.collection), rule }))
  }

  /** For what stays open: only the rule that depends on nothing but the document. */
  liveSelection(rights: Rights, query: Query): Selection {
    return select(this.layouts, query, this.sight(rights, query.collection))
  }

  /** A missing document may be known to be missing by all who could read some document in its place. */
  async checkReadable(rights: Rights, path: Path, document: StoredDocument | null, reader: Reader): Promise<void> {
    const collection = path.slice(0, -1)
    const allows = (rule: Filter) => (document ? keysPass(rule, document.id, document.keys) : rule !== false)
    if (allows(this.sight(rights, collection).rule)) return
    const wider = await rights.readOnce(collection, this.equalities(path, document), reader)
    if (!allows(this.filter(collection, wider))) throw new DatabaseError('permission-denied')
  }

  sight(rights: Rights | null, collection: Path): Sight {
    if (!rights) return fullSight
    const known = this.sights.get(rights) ?? new Map<string, Sight>()
    const name = collectionText(collection)
    const sight = known.get(name) ?? this.newSight(rights, collection)
    if (known.size < mostSightsKept) this.sights.set(rights, known.set(name, sight))
    return sight
  }

  filter(collection: Path, condition: Condition): Filter {
    return this.layouts.checked(collectionText(collection), toFilter(condition))
  }

  private newSight(rights: Rights, collection: Path): Sight {
    const trimming = rights.trimming(collection)
    return {
      rule: this.filter(collection, rights.read(collection)),
      trim: trimming && { ...trimming, appliesTo: this.filter(collection, trimming.appliesTo) },
    }
  }

  /** The query that would find just this document. */
  private equalities(path: Path, document: StoredDocument | null): Condition {
    const { collection, id } = addressOf(path)
    const data = document && parseData(document.data)
    const equalities = this.layouts.keysOf(collection).flatMap((field) => {
      const value = field.split('.').reduce<unknown>(ownField, data)
      const isPlain = value !== undefined && !Array.isArray(value) && !isMap(value)
      return isPlain ? [where(field, '==', value as FilterValue)] : []
    })
    return allOf(where(documentId, '==', id), ...equalities)
  }
}
