import { randomHexToken } from '@/core/ids'
import type { Sql } from './sql'

const originSql = `select concat_ws('/', (select system_identifier from pg_control_system()),
  (select timeline_id from pg_control_checkpoint()),
  (select oid from pg_database where datname = current_database()), 'documents'::regclass::oid) as origin`

/**
 * Positions and versions mean something only within one life of the database. A new one begins when the data turns up
 * in another cluster, timeline, database or table, as it does after a restore. A data folder copied back file by file
 * shows none of this: empty `document_life` before the server starts on it.
 */
export async function currentLife(sql: Sql): Promise<string> {
  const [{ origin }] = await sql<{ origin: string }>(originSql)
  const [stored] = await sql<{ life: string }>('select life from document_life where origin = $1', [origin])
  if (stored) return stored.life

  const life = randomHexToken()
  await sql(`truncate changes, document_life; update answers set xid = '0'`)
  await sql('insert into document_life values ($1, $2, pg_snapshot_xmin(pg_current_snapshot()))', [life, origin])
  return life
}
