import type { Sql } from './sql'

const keptFor = `interval '30 days'`

/** Forgets old changes and answers. Whoever was away for longer compares versions instead. */
export async function pruneLog(sql: Sql): Promise<void> {
  await sql(`
    with pruned as (delete from changes where at < now() - ${keptFor} returning xid)
    update document_life set horizon = greatest(horizon, (select (max(xid)::text::bigint + 1)::text::xid8 from pruned))
    where exists (select from pruned)`)
  await sql(`delete from answers where at < now() - ${keptFor}`)
}
