import type { Sql } from './sql'

const keptFor = `interval '30 days'`

/** Forgets old changes and answers. Whoever was away for longer compares versions instead. */
export async function pruneLog(sql: Sql): Promise<void> {
  // The latest of them stays, and tells from where on the log is complete.
  await sql(`delete from changes where xid < (select max(xid) from changes where at < now() - ${keptFor})`)
  await sql(`delete from answers where at < now() - ${keptFor}`)
}
