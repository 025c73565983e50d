import type { Sql } from './sql'

const originSql = `select concat_ws('/', (select system_identifier from pg_control_system()),
  (select timeline_id from pg_control_checkpoint()),
  (select oid from pg_database where datname = current_database()), 'documents'::regclass::oid) as origin`

const clockSql = '(extract(epoch from clock_timestamp()) * 1000)::bigint'

/**
 * A restore takes back what browsers have already seen, and would give the same versions and positions out again. So at
 * each start of a server both move on to the clock: those that a restore has undone never come up a second time.
 */
export async function beginEra(sql: Sql): Promise<void> {
  const [{ origin }] = await sql<{ origin: string }>(originSql)
  // In another cluster, timeline or table the numbers of transactions mean something else.
  const [moved] = await sql('select from document_eras where origin <> $1', [origin])
  if (moved) await sql(`truncate changes, document_eras; update answers set xid = '0'`)

  await sql(
    `insert into document_eras (position, since, origin)
     select greatest(${clockSql}, max(position + (pg_current_xact_id()::text::float8 - since::text::float8)) + 1),
       pg_snapshot_xmin(pg_current_snapshot()), $1 from document_eras`,
    [origin],
  )
  await sql(`select setval('document_versions', greatest(${clockSql}, nextval('document_versions')))`)
}

/** The transaction from which the log has to be read on; null when this history has never told that position. */
export async function transactionAt(sql: Sql, position: number): Promise<string | null> {
  const [era] = await sql<{ xid: string; isReached: boolean }>(
    `select xid::text, xid <= coalesce(
         (select began from document_eras later where later.position > era.position order by later.position limit 1),
         pg_snapshot_xmax(pg_current_snapshot())) as "isReached"
     from (select position, ($1 - position + since::text::float8)::bigint::text::xid8 as xid
       from document_eras where position <= $1 order by position desc limit 1) era`,
    [position],
  )
  return era?.isReached ? era.xid : null
}
