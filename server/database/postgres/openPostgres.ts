import { existsSync } from 'node:fs'
import { userInfo } from 'node:os'
import { join } from 'node:path'
import { setTimeout as sleep } from 'node:timers/promises'
import pg from 'pg'
import { errorCode, errorMessage } from '@/core/texts/userError'
import { secretInDataDir } from '../../secrets'
import type { Settings } from '../../settings'
import { StartError } from '../../startError'
import { type OwnPostgres, startOwnPostgres } from './ownPostgres'

export interface Postgres {
  pool: pg.Pool
  /** From now on a database that ends is not started anew. */
  expectEnd(): void
  close(): Promise<void>
  /** After a failed start, without waiting for connections that are still out. */
  abandon(): Promise<void>
}

const soleServerLock = 7_000
const signalsApartMs = 200
/** Whoever opens the app asks for a dozen lists at once. In a quiet office each would first start a new connection. */
const idleConnectionMs = 4 * 60_000

export function openPool(url: string, max = 20): pg.Pool {
  const pool = new pg.Pool({ connectionString: url, max, idleTimeoutMillis: idleConnectionMs })
  // An idle connection has ended; the next query opens another.
  pool.on('error', () => {})
  // Unheard, one that breaks while it is lent out would end the process. Its borrower's statement fails as well.
  pool.on('connect', (client) => client.on('error', () => {}))
  return pool
}

/** `onLost` hears why our own database is gone for good. */
export function openPostgres(settings: Settings, onLost: (reason: unknown) => void): Promise<Postgres> {
  return settings.DATABASE_URL
    ? openShared(settings.DATABASE_URL, settings.DATA_DIR)
    : openOwn(settings.DATA_DIR, onLost)
}

async function openShared(url: string, dataDir: string): Promise<Postgres> {
  const pool = openPool(url)
  const { rows } = await pool.query(`select to_regclass('documents') is null as "isEmpty"`).catch((error: unknown) => {
    throw new StartError(`The database of DATABASE_URL does not answer (${errorMessage(error) || 'no connection'}).`)
  })
  // An office that moves would find itself without a single client.
  if (rows[0].isEmpty && existsSync(join(dataDir, 'postgres/cluster'))) {
    throw new StartError(
      `The database of DATABASE_URL is empty, and there are records in ${dataDir} (DATA_DIR). The README tells under ` +
        '"Moving" how to take them along. To begin without them, move that folder away.',
    )
  }
  return { pool, expectEnd() {}, close: () => pool.end(), abandon: async () => {} }
}

async function openOwn(dataDir: string, onLost: (reason: unknown) => void): Promise<Postgres> {
  const postgres = await startInFolder(dataDir)
  let lock: pg.Client
  let isClosing = false
  let reviving: Promise<void> | undefined

  /** Whatever ends the lock's connection ended the database too, or at least all that it was doing. */
  async function holdLock(): Promise<void> {
    lock = await holdSoleServerLock(postgres.url, dataDir)
    lock.once('end', () => (reviving = revive().catch(onLost)))
  }

  async function revive(): Promise<void> {
    // A supervisor may have told the database to stop a moment before us.
    await sleep(signalsApartMs)
    if (isClosing) return
    await postgres.revive()
    await holdLock()
  }

  try {
    await holdLock()
  } catch (error) {
    if (!postgres.wasRunning) await postgres.stop()
    throw error
  }
  const pool = openPool(postgres.url)
  const expectEnd = () => void (isClosing = true)
  const stop = async () => {
    expectEnd()
    await reviving
    await postgres.stop()
  }
  return {
    pool,
    expectEnd,
    abandon: stop,
    async close() {
      expectEnd()
      await pool.end()
      await lock.end()
      await stop()
    },
  }
}

async function startInFolder(dataDir: string): Promise<OwnPostgres> {
  try {
    return await startOwnPostgres(dataDir, secretInDataDir(dataDir, 'database'))
  } catch (error) {
    if (error instanceof StartError) throw error
    if (['EACCES', 'EPERM'].includes(errorCode(error)) && process.geteuid?.() !== 0) {
      const { username } = userInfo()
      throw new StartError(
        `The data folder ${dataDir} (DATA_DIR) must belong to ${username}, as whom KELVO runs. ` +
          `A backup that root has put back needs: sudo chown -R ${username}: '${dataDir}'`,
      )
    }
    throw new StartError(`The data folder ${dataDir} (DATA_DIR) cannot be used: ${errorMessage(error)}`)
  }
}

/** Held for as long as this server runs, so that two never share a private database by mistake. */
async function holdSoleServerLock(url: string, dataDir: string): Promise<pg.Client> {
  const client = new pg.Client({ connectionString: url, lock_timeout: 2000 })
  client.on('error', () => {})
  await client.connect()
  try {
    await client.query('select pg_advisory_lock($1)', [soleServerLock])
    return client
  } catch {
    await client.end()
    throw new StartError(`Another KELVO server is already using the data folder ${dataDir} (DATA_DIR).`)
  }
}
