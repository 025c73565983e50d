import { randomUUID } from 'node:crypto'
import { startOwnPostgres } from '../database/postgres/ownPostgres'
import { removeDataFolder, scratchFolder } from './scratchFolder'

/** Starts the one PostgreSQL of a test run, in which each test file makes a database of its own. Gives its stop. */
export async function startSharedPostgres({ durable = false } = {}): Promise<() => Promise<void>> {
  if (process.env.TEST_POSTGRES_URL) return async () => {}

  const folder = scratchFolder()
  const postgres = await startOwnPostgres(folder, randomUUID(), durable ? [] : ['fsync=off'])
  process.env.TEST_POSTGRES_URL = postgres.url
  return async () => {
    await postgres.stop()
    removeDataFolder(folder)
  }
}

export default () => startSharedPostgres()
