import { secretInDataDir } from '../../secrets'
import type { Settings } from '../../settings'
import { openPool, type Postgres } from './openPostgres'
import { startOwnPostgres } from './ownPostgres'

/** For an operator's command: the server may be running, and its database is left as it was found. */
export async function joinPostgres({ DATABASE_URL, DATA_DIR }: Settings): Promise<Pick<Postgres, 'pool' | 'close'>> {
  const own = DATABASE_URL ? null : await startOwnPostgres(DATA_DIR, secretInDataDir(DATA_DIR, 'database'))
  const pool = openPool(DATABASE_URL ?? own!.url)
  return {
    pool,
    async close() {
      await pool.end()
      if (own && !own.wasRunning) await own.stop()
    },
  }
}
