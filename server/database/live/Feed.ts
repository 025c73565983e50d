import type { Pool } from 'pg'
import type { Keys } from '@/core/database/sortKeys'
import { addressKey, type Address } from '../storage/address'
import { sqlOn, type Sql } from '../storage/sql'
import type { Change, StoredDocument } from '../storage/StoredDocument'
import { positionSql } from '../storage/tables'
import { Doorbell } from './Doorbell'

const lookEveryMs = 1000

type LogRow = Address &
  Omit<StoredDocument, 'id'> & { upto: number; xid: number | null; old_keys: Keys | null; now_version: number | null }

export type Report = (error: unknown, doing: string) => void

/**
 * Hands on every committed change once, a whole transaction at a time: this server's own at once, the others' from the
 * log. They may come out of order, so each carries the newest known state of its document.
 */
export class Feed {
  /** Every change of a transaction below this has been handed on. */
  position = 0
  private readonly sql: Sql
  private readonly doorbell: Doorbell
  private readonly listeners = new Set<(changes: Change[]) => void>()
  /** Transactions at or above the position that have been handed on, and the states they brought. */
  private readonly handed = new Set<number>()
  private readonly newest = new Map<string, Change>()
  private currentLook: Promise<unknown> = Promise.resolve()
  private nextLook: Promise<void> | null = null
  private timer?: NodeJS.Timeout

  constructor(
    pool: Pool,
    private readonly report: Report,
  ) {
    this.sql = sqlOn(pool)
    this.doorbell = new Doorbell(pool, () => this.wake())
  }

  async open(): Promise<void> {
    const [{ position }] = await this.sql<{ position: number }>(`select ${positionSql} as position`)
    this.position = position
    await this.doorbell.open()
    await this.catchUp()
    this.timer = setInterval(() => this.wake(), lookEveryMs).unref()
  }

  async close(): Promise<void> {
    clearInterval(this.timer)
    await this.doorbell.close()
    await this.currentLook
  }

  listen(listener: (changes: Change[]) => void): () => void {
    this.listeners.add(listener)
    return () => this.listeners.delete(listener)
  }

  handOwn(changes: Change[]): void {
    if (changes.length === 0) return
    this.doorbell.ring()
    this.hand(changes)
  }

  wake(): void {
    this.catchUp().catch((error: unknown) => this.report(error, 'reading the log of changes'))
  }

  /** Settles when everything that was committed before the call has been handed on. */
  catchUp(): Promise<void> {
    if (!this.nextLook) {
      this.nextLook = this.currentLook.then(() => {
        this.nextLook = null
        return this.look()
      })
      this.currentLook = this.nextLook.catch(() => {})
    }
    return this.nextLook
  }

  /** Finds own changes too: the answer to a commit may still be under way, or lost with its connection. */
  private async look(): Promise<void> {
    const values = [this.position, [...this.handed]]
    const rows = await this.sql<LogRow>('select * from read_changes($1, $2)', values, 'read_changes')
    this.hand(rows.flatMap(changeOf))

    this.position = rows[0].upto
    for (const xid of this.handed) if (xid < this.position) this.handed.delete(xid)
    for (const [key, { xid }] of this.newest) if (xid < this.position) this.newest.delete(key)
  }

  private hand(found: Change[]): void {
    const fresh = found.filter(({ xid }) => xid >= this.position && !this.handed.has(xid))
    if (fresh.length === 0) return
    for (const change of fresh) this.note(change)
    const changes = fresh.map((change) => {
      const newest = this.newest.get(addressKey(change)) ?? change
      return newest === change ? change : { ...change, version: newest.version, document: newest.document }
    })
    for (const listener of this.listeners) {
      try {
        listener(changes)
      } catch (error) {
        this.report(error, 'handing on changes')
      }
    }
  }

  private note(change: Change): void {
    this.handed.add(change.xid)
    const key = addressKey(change)
    const known = this.newest.get(key)
    const later = known && known.version > change.version ? known : change
    this.newest.set(key, known ? { ...later, xid: Math.max(known.xid, change.xid) } : change)
  }
}

function changeOf({ xid, collection, id, version, old_keys, now_version, keys, data, marks }: LogRow): Change[] {
  if (xid === null) return []
  const document = now_version === null ? null : { id, version: now_version, keys, data, marks }
  return [{ xid, collection, id, version: now_version ?? version, oldKeys: old_keys, document }]
}
