import type { Pool, PoolClient } from 'pg'

const schemaLock = 7_001

/** Runs set-up statements while no other server does. They must be repeatable (`if not exists`, `or replace`). */
export async function changeSchema(
  pool: Pool,
  change: string | ((client: PoolClient) => Promise<void>),
): Promise<void> {
  const client = await pool.connect()
  try {
    await client.query('select pg_advisory_lock($1)', [schemaLock])
    await (typeof change === 'string' ? client.query(change) : change(client))
  } finally {
    // Ending the connection gives the lock back, whatever state it is in.
    client.release(true)
  }
}
