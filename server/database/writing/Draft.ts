import type { Constraint, Data, Path, Stored } from '@/core/database/documents'
import { compareRanks, fitsQuery, rankOf, toQuery } from '@/core/database/query'
import { keysOf } from '@/core/database/sortKeys'
import { invalidArgument } from '@/core/database/storedValues'
import { limits } from '@/core/database/wire'
import { checkPath } from '@/core/database/writes'
import { fullSight, select } from '../reading/Selection'
import { selectDocuments } from '../reading/selectionSql'
import { addressKey, addressOf, type Address } from '../storage/address'
import type { Layouts } from '../storage/Layouts'
import type { Sql } from '../storage/sql'
import { inAscii, parseData, type StoredDocument } from '../storage/StoredDocument'
import type { Step } from './Plan'

const mostMarks = 10

export interface Source {
  sql: Sql
  load(address: Address): Promise<StoredDocument | null>
}

/** One document while a write is being worked out. */
export class Sheet {
  /** Undefined until something is written; null when it is deleted. */
  written?: Data | null
  /** The id of the browser's write that names this document. */
  mark?: string
  private parsed?: Data

  constructor(
    readonly path: Path,
    readonly address: Address,
    readonly stored: StoredDocument | null,
  ) {}

  get before(): Data | null {
    return this.stored && (this.parsed ??= parseData(this.stored.data))
  }

  get after(): Data | null {
    return this.written === undefined ? this.before : this.written
  }
}

export type Moment = 'before' | 'after'

/**
 * The documents as one write sees them. Each that it looks at is noted with its version, so that the write is worked
 * out again if any has changed by the time it is stored. That covers the rows of a list, but not a row that joins the
 * list meanwhile: a rule that counts must also touch a document that every such write changes.
 */
export class Draft {
  private readonly loading = new Map<string, Promise<Sheet>>()
  private readonly sheets = new Map<string, Sheet>()

  constructor(
    private readonly source: Source,
    private readonly layouts: Layouts,
  ) {}

  sheet(path: Path, justRead?: StoredDocument): Promise<Sheet> {
    const address = addressOf(checkPath(path, 'document'))
    const key = addressKey(address)
    const known = this.loading.get(key)
    if (known) return known
    const loaded = Promise.resolve(justRead ?? this.source.load(address)).then((stored) => {
      const sheet = new Sheet(path, address, stored)
      this.sheets.set(key, sheet)
      return sheet
    })
    this.loading.set(key, loaded)
    return loaded
  }

  async find<T>(moment: Moment, path: Path): Promise<Stored<T> | null> {
    const sheet = await this.sheet(path)
    return sheet[moment] && recordAt<T>(moment, sheet)
  }

  async list<T>(moment: Moment, collection: Path, constraints?: readonly Constraint[]): Promise<Stored<T>[]> {
    const query = toQuery(collection, constraints)
    const selection = select(this.layouts, query, fullSight)
    const written = [...this.sheets.values()].filter(
      (sheet) => sheet.written !== undefined && sheet.address.collection === selection.collection,
    )
    const limit = query.limit && query.limit + written.length
    const rows = await selectDocuments(
      this.source.sql,
      { ...selection, limit },
      'id, version::float8, keys, data, marks',
    )
    const found = await Promise.all(rows.map((row) => this.sheet([...collection, row.id], row)))

    return [...new Set([...found, ...written])]
      .flatMap((sheet) => {
        const data = sheet[moment]
        const { id } = sheet.address
        return data && fitsQuery(query, data, id) ? [{ sheet, rank: rankOf(query, data, id) }] : []
      })
      .toSorted((a, b) => compareRanks(query, a.rank, b.rank))
      .slice(0, query.limit)
      .map(({ sheet }) => recordAt<T>(moment, sheet))
  }

  /** What was looked at, and nothing written: all that a refusal rests on. */
  readSteps(): Step[] {
    return Array.from(this.sheets, ([key, sheet]) => stepOf(key, sheet, undefined))
  }

  steps(): Step[] {
    return Array.from(this.sheets, ([key, sheet]) => stepOf(key, sheet, this.next(sheet)))
  }

  private next({ address, stored, written, mark }: Sheet): Step['next'] {
    if (!written) return stored ? written : undefined
    const json = JSON.stringify(written)
    const data = this.layouts.isReadInBulk(address.collection) ? inAscii(json) : json
    if (data === stored?.data && !mark) return undefined
    if (Buffer.byteLength(json) > limits.documentBytes) throw invalidArgument('The document is too large')
    const marks = mark ? withMark(stored?.marks, mark) : (stored?.marks ?? null)
    return { id: address.id, keys: keysOf(written, this.layouts.keysOf(address.collection)), data, marks }
  }
}

function stepOf(key: string, { address, stored }: Sheet, next: Step['next']): Step {
  return { collection: address.collection, id: address.id, key, seen: stored, next }
}

function recordAt<T>(moment: Moment, sheet: Sheet): Stored<T> {
  return { ...sheet[moment], id: sheet.address.id } as Stored<T>
}

/** Keeps one id a sender. */
function withMark(marks: string | null | undefined, id: string): string {
  const sender = id.slice(0, id.indexOf(':') + 1)
  const others = (JSON.parse(marks ?? '[]') as string[]).filter((mark) => !mark.startsWith(sender))
  return JSON.stringify([...others, id].slice(-mostMarks))
}
