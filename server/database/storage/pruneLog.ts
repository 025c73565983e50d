import type { Sql } from './sql'

const keptFor = `interval '30 days'`

/** Forgets old changes and answers. Whoever was away for longer compares versions instead. */
export async function pruneLog(sql: Sql): Promise<void> {
  // The latest of them stays, and tells from where on the log is complete.
  await sql(`delete from changes where xid < (select max(xid) from changes where at < now() - ${keptFor})`)
  await sql(`delete from answers where at < now() - ${keptFor}`)
}

/** Whether the log still has every change since this transaction. One that begins with a young change is whole. */
export async function reachesBackTo(sql: Sql, xid: string): Promise<boolean> {
  const oldest = `select xid <= $1 or at > now() - ${keptFor} as reaches from changes order by xid limit 1`
  const [log] = await sql<{ reaches: boolean }>(oldest, [xid])
  return log?.reaches ?? true
}
