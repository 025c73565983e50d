import type { Pool } from 'pg'

/** What the figures are held against: durable writes of JSON rows, with no rights, log, keys or listeners. */
export async function bareDatabase(pool: Pool): Promise<(ids: string[], data: object) => Promise<unknown>> {
  await pool.query('create table bare (id text primary key, data jsonb) with (fillfactor = 80)')
  const text = 'insert into bare select unnest($1::text[]), $2 on conflict (id) do update set data = excluded.data'
  return (ids, data) => pool.query({ name: 'bare', text, values: [ids, JSON.stringify(data)] })
}
