/*
 * Gathers the addresses that callers ask for separately and fetches them with one query; each
 * caller then picks its own document from the shared result, or null.
 */
import { addressColumns, addressKey, type Address } from './address'
import type { Sql } from './sql'
import type { StoredDocument } from './StoredDocument'

/** Reads documents by id. All that are asked for in one turn of the event loop share a statement. */
export class DocumentLoader {
  private batch: { wanted: Map<string, Address>; found: Promise<Map<string, StoredDocument>> } | null = null

  constructor(private readonly sql: Sql) {}

  async load(address: Address): Promise<StoredDocument | null> {
    const key = addressKey(address)
    this.batch ??= this.nextBatch()
    this.batch.wanted.set(key, address)
    return (await this.batch.found).get(key) ?? null
  }

  private nextBatch() {
    const wanted = new Map<string, Address>()
    const found = new Promise(setImmediate).then(async () => {
      // Must come before the query starts. A later `load` would otherwise join a batch whose
      // addresses have already been sent, and get null for a document that exists.
      this.batch = null
      const rows = await this.sql<StoredDocument & Address>(
        'select * from read_documents($1, $2)',
        addressColumns([...wanted.values()]),
        'read_documents',
      )
      return new Map(rows.map((row) => [addressKey(row), row]))
    })
    return { wanted, found }
  }
}
