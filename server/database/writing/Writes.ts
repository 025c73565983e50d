/*
 * Carries a write request through to a decided outcome. Requests that name the same documents take
 * turns; each is planned from cached or freshly loaded documents, and the plan is stored only if
 * these are still as they were seen. Otherwise the cache forgets them and the request is planned
 * again. After the first few attempts, planning and storing share one transaction that takes locks
 * first. Changes heard from the feed flow back into the cache, which keeps later plans from
 * starting out stale.
 */
import type { Pool } from 'pg'
import { DatabaseError, type DatabaseErrorCode } from '@/core/database/documents'
import { invalidArgument } from '@/core/database/storedValues'
import type { Feed } from '../live/Feed'
import { addressColumns, addressKey, addressOf, type Address } from '../storage/address'
import { DocumentLoader } from '../storage/DocumentLoader'
import { inTransaction, SqlFailure } from '../storage/sql'
import type { StoredDocument } from '../storage/StoredDocument'
import { CommitQueue } from './CommitQueue'
import { DocumentCache } from './DocumentCache'
import { documentAfter, type Commit, type Plan, type WriteRequest } from './Plan'
import { planWrite, type Planning } from './planWrite'
import { storePlans } from './storePlans'
import { Turns } from './Turns'

/** After so many lost races the locks come first, so that a busy document cannot starve a writer. */
const racesBeforeLocking = 3
/**
 * With three races first, this leaves up to nine attempts under locks.
 */
const mostAttempts = 12

export interface Written extends Commit {
  /** The documents after the write, by `addressKey`. Empty when it had happened before. */
  documents: Map<string, StoredDocument | null>
}

interface Attempt {
  plan: Plan
  commit: Commit | null
}

/** The one way by which documents change. */
export class Writes {
  private readonly cache = new DocumentCache()
  private readonly turns = new Turns()
  private readonly queue: CommitQueue

  constructor(
    private readonly pool: Pool,
    private readonly feed: Feed,
    private readonly planning: Planning,
  ) {
    this.queue = new CommitQueue(planning.reads.sql, (changes) => feed.handOwn(changes))
    feed.listen((changes) => {
      for (const change of changes) this.cache.set(addressKey(change), change.document)
    })
  }

  /** Throws the refusal, which is final, or an `SqlFailure`, after which the write may or may not have happened. */
  commit(request: WriteRequest): Promise<Written> {
    // Turns cover just the documents that the request's writes name. Those that rules and
    // followers touch are guarded by the comparison of versions.
    const keys = request.writes.map((write) => addressKey(addressOf(write.path)))
    return this.turns.take(keys, () => this.untilDecided(request))
  }

  async wasAnyRefused(uid: string, ids: readonly string[]): Promise<boolean> {
    // An id without a row and one that succeeded, whose code is null, both count as not refused.
    const statement = 'select from answers where uid = $1 and id = any($2) and code is not null'
    return (await this.planning.reads.sql(statement, [uid, ids])).length > 0
  }

  private async untilDecided(request: WriteRequest): Promise<Written> {
    let touched: Address[] = []
    for (let number = 0; number < mostAttempts; number++) {
      let attempt: Attempt
      try {
        attempt = await (number < racesBeforeLocking ? this.race(request) : this.underLocks(request, touched))
      } catch (error) {
        if (!(error instanceof SqlFailure)) throw error
        // The same values would fail again, so the next attempt throws this refusal before it
        // reads anything, and it is stored as the request's answer. A deadlock just goes round
        // again.
        if (error.isAboutValues) request = { ...request, refusal: invalidArgument(error.message) }
        else if (!error.isDeadlock) throw this.afterLostConnection(error)
        continue
      }

      const { plan, commit } = attempt
      if (commit) return writtenBy(plan, commit)
      // No commit can also mean that this id was answered before, perhaps through another server.
      // That outcome then stands.
      const earlier = plan.answer && (await this.earlierOutcome(plan.answer))
      if (earlier) return earlier
      // Without this the next race would start from the same outdated versions and lose again.
      for (const step of plan.steps) this.cache.forget(step.key)
      touched = plan.steps
    }
    throw new SqlFailure(new Error('The documents of a write keep changing'))
  }

  private async race(request: WriteRequest): Promise<Attempt> {
    const source = { sql: this.planning.reads.sql, load: (address: Address) => this.loadThroughCache(address) }
    const plan = await planWrite(request, source, this.planning)
    return { plan, commit: await this.queue.commit(plan) }
  }

  private async underLocks(request: WriteRequest, addresses: Address[]): Promise<Attempt> {
    const { plan, commits, changes } = await inTransaction(this.pool, '', async (sql) => {
      // These are the documents of the last stale plan. The new plan may touch others, so it can
      // still turn out stale, and its own steps are then locked next time.
      await sql('select lock_documents($1, $2, $3)', [...addressColumns(addresses), addresses.map(() => true)])
      const loader = new DocumentLoader(sql)
      const plan = await planWrite(request, { sql, load: (address) => loader.load(address) }, this.planning)
      return { plan, ...(await storePlans(sql, [plan])) }
    })
    // Handed on after the transaction has ended, so nobody hears of a change that was rolled back.
    this.feed.handOwn(changes)
    return { plan, commit: commits[0] }
  }

  private async loadThroughCache(address: Address): Promise<StoredDocument | null> {
    const key = addressKey(address)
    const cached = this.cache.get(key)
    // A cached null is an answer too: the document is known to be missing. Only undefined leads to
    // a load.
    if (cached !== undefined) return cached
    const document = await this.planning.reads.loader.load(address)
    // The feed may have delivered a newer document during the load, and that one must stay.
    if (this.cache.get(key) === undefined) this.cache.set(key, document)
    return document
  }

  private async earlierOutcome({ uid, id }: { uid: string; id: string }): Promise<Written | undefined> {
    const [earlier] = await this.planning.reads.sql<Commit & { code: DatabaseErrorCode | null }>(
      'select xid::text::float8, version::float8, code from answers where uid = $1 and id = $2',
      [uid, id],
    )
    if (earlier?.code) throw new DatabaseError(earlier.code)
    return earlier && { xid: earlier.xid, version: earlier.version, documents: new Map() }
  }

  /** It may have been lost after the commit; then only the log knows of the change. */
  private afterLostConnection(failure: SqlFailure): SqlFailure {
    this.feed.wake()
    return failure
  }
}

function writtenBy(plan: Plan, commit: Commit): Written {
  // Tests for the property, not its value, since a rule may throw undefined. The refusal is thrown
  // only after the commit has confirmed what it rests on.
  if ('refusal' in plan) throw plan.refusal
  return { ...commit, documents: new Map(plan.steps.map((step) => [step.key, documentAfter(step, commit)])) }
}
