/*
 * Builds the document store on a given pool: settles the schema, opens the feed of changes, starts
 * the regular pruning of the log and returns the methods that callers use. Reads, writes and feed
 * are created once and shared by every view of the store, whatever its rights. The schema has to
 * be settled first, because the feed queries the database as soon as it opens.
 */
import type { Pool } from 'pg'
import { collectWrites } from '@/core/database/writes'
import { errorMessage } from '@/core/texts/userError'
import type { Log } from '../log'
import type { CollectionLayout, DocumentStore, Follower } from './contract'
import { documentsFor } from './documentsFor'
import { Feed, type Report } from './live/Feed'
import { viewOf } from './live/views'
import { finderOf } from './matchesPattern'
import { Reads } from './reading/Reads'
import type { Selection } from './reading/Selection'
import { changeSchema } from './schema'
import { collectionOf, collectionText } from './storage/address'
import { applyLayouts } from './storage/applyLayouts'
import { beginEra } from './storage/eras'
import { Layouts, scopeSqlOf } from './storage/Layouts'
import { postingsSql } from './storage/postings'
import { pruneLog } from './storage/pruneLog'
import { sqlOn } from './storage/sql'
import { tablesSql } from './storage/tables'
import { renewCopies } from './writing/renewCopies'
import { Writes } from './writing/Writes'

const pruneEveryMs = 6 * 60 * 60 * 1000

interface Options {
  pool: Pool
  layouts: readonly CollectionLayout[]
  followers: readonly Follower[]
  log?: Pick<Log, 'error'>
}

/** The workings of a store, for `serveDatabase` alone. */
export interface Engine {
  pool: Pool
  feed: Feed
  reads: Reads
  writes: Writes
  report: Report
  viewOf(selection: Selection): string
}

export type OpenDocumentStore = DocumentStore & { engine: Engine }

export async function openDocumentStore({ pool, followers, log = console, ...options }: Options) {
  const layouts = new Layouts(options.layouts)
  await changeSchema(pool, async (client) => {
    const sql = sqlOn(client)
    await sql(tablesSql)
    await sql(postingsSql)
    await applyLayouts(sql, layouts)
    await beginEra(sql)
  })
  let isClosed = false
  const report: Report = (error, doing) => {
    // What is broken off by the end is no fault.
    if (!isClosed) log.error({ reason: errorMessage(error) }, `Documents: failed ${doing}`)
  }

  const sql = sqlOn(pool)
  const feed = new Feed(pool, report)
  const reads = new Reads(sql, layouts)
  const writes = new Writes(pool, feed, { reads, followersOf: finderOf(followers) })
  // Sets the point from which changes are handed on and takes the first look at the log. Until
  // that look, `lead` is 0 and positions would be wrong, so the store is not handed out before.
  await feed.open()

  // Cannot reject: a failed run is reported, and the next one comes with the timer.
  const prune = () => pruneLog(sql).catch((error: unknown) => report(error, 'pruning the log'))
  // The first run does not hold up the opening. The latest promise is kept for `close` to wait on.
  let pruning = prune()
  const timer = setInterval(() => (pruning = prune()), pruneEveryMs).unref()

  const store: OpenDocumentStore = {
    engine: {
      pool,
      feed,
      reads,
      writes,
      report,
      // The keys of the layout are part of the digest, so a list held under other keys counts as
      // another view.
      viewOf: (selection) => viewOf(selection, layouts.keysOf(selection.collection)),
    },
    asServer: documentsFor(null, reads, writes),
    as: (rights) => documentsFor(rights, reads, writes),
    // Read from the stored rows, so a collection without any is not found.
    async collectionsOf(pattern) {
      const rows = await sql<{ collection: string }>(
        `select distinct collection from documents where ${scopeSqlOf(pattern)}`,
      )
      return rows.map(({ collection }) => collectionOf(collection))
    },
    // Also hears of other servers' writes, through the feed. Returns the function that stops the
    // watching.
    watch(collection, onChange) {
      const watched = collectionText(collection)
      return feed.listen((changes) => {
        for (const change of changes) if (change.collection === watched) onChange(change.id)
      })
    },
    async restore(records) {
      const writer = collectWrites()
      for (const [path, data] of records) writer.set(path, data)
      if (records.length > 0) await writes.commit({ rights: null, writes: writer.writes, restores: true })
    },
    renewCopies: (outdated) => renewCopies(outdated, { sql, writes, report }),
    async close() {
      isClosed = true
      clearInterval(timer)
      // Both may still be using the pool, which is left open for whoever passed it in.
      await Promise.all([pruning, feed.close()])
    },
  }
  return store
}
