import type { Pool } from 'pg'
import type { Keys } from '@/core/database/sortKeys'
import { addressKey, type Address } from '../storage/address'
import { sqlOn, type Sql } from '../storage/sql'
import type { Change, StoredDocument } from '../storage/StoredDocument'
import { oldestRunningSql } from '../storage/tables'
import { Doorbell } from './Doorbell'

const lookEveryMs = 1000
/** Counted in looks, not by the clock: a server that was busy has not been listening. */
const looksUntilCutOff = 8

type LogRow = Address &
  Omit<StoredDocument, 'id'> & {
    upto: number
    lead: number
    xid: number | null
    old_keys: Keys | null
    now_version: number | null
  }

export type Report = (error: unknown, doing: string) => void

/**
 * Hands on every committed change once, a whole transaction at a time: this server's own at once, the others' from the
 * log. They may come out of order, so each carries the newest known state of its document.
 */
export class Feed {
  /** Every change of a transaction below this has been handed on. */
  private upto = 0
  /** What makes a position of a transaction's number (see `beginEra`). */
  private lead = 0
  private readonly sql: Sql
  private readonly doorbell: Doorbell
  private readonly listeners = new Set<(changes: Change[]) => void>()
  /** Transactions not below it that have been handed on, and the states they brought. */
  private readonly handed = new Set<number>()
  private readonly newest = new Map<string, Change>()
  private currentLook: Promise<unknown> = Promise.resolve()
  private nextLook: Promise<void> | null = null
  private timer?: NodeJS.Timeout
  private unansweredLooks = 0

  constructor(
    pool: Pool,
    private readonly report: Report,
  ) {
    this.sql = sqlOn(pool)
    this.doorbell = new Doorbell(pool, () => this.wake())
  }

  async open(): Promise<void> {
    const [{ upto }] = await this.sql<{ upto: number }>(`select ${oldestRunningSql} as upto`)
    this.upto = upto
    await this.doorbell.open()
    await this.catchUp()
    this.timer = setInterval(() => {
      this.unansweredLooks++
      this.wake()
    }, lookEveryMs).unref()
  }

  /** As browsers are told it. */
  get position(): number {
    return this.positionOf(this.upto)
  }

  /** The database has not answered for a while. */
  get isCutOff(): boolean {
    return this.unansweredLooks > looksUntilCutOff
  }

  positionOf(xid: number): number {
    return xid + this.lead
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
    const values = [this.upto, [...this.handed]]
    const rows = await this.sql<LogRow>('select * from read_log($1, $2)', values, 'read_log')
    this.unansweredLooks = 0
    this.hand(rows.flatMap(changeOf))

    this.upto = rows[0].upto
    this.lead = rows[0].lead
    for (const xid of this.handed) if (xid < this.upto) this.handed.delete(xid)
    for (const [key, { xid }] of this.newest) if (xid < this.upto) this.newest.delete(key)
  }

  private hand(found: Change[]): void {
    const fresh = found.filter(({ xid }) => xid >= this.upto && !this.handed.has(xid))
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
