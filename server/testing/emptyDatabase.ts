/*
 * Gives a test its own PostgreSQL database on the server in `TEST_POSTGRES_URL`, which must be set
 * before the call.
 */
import { randomBytes } from 'node:crypto'
import pg from 'pg'
import { openPool } from '../database/postgres/openPostgres'

export interface TestDatabase {
  pool: pg.Pool
  url: string
  drop(): Promise<void>
}

export async function emptyDatabase(): Promise<TestDatabase> {
  // Hex needs no quoting in the statements below, and a random name keeps parallel tests apart.
  const name = `test_${randomBytes(8).toString('hex')}`
  await administer(`create database ${name}`)
  const url = new URL(`/${name}`, process.env.TEST_POSTGRES_URL).href
  const pool = openPool(url)
  return {
    pool,
    url,
    async drop() {
      // PostgreSQL refuses to drop a database in use: the pool ends first, and `force` cuts
      // sessions opened elsewhere.
      await pool.end()
      await administer(`drop database ${name} with (force)`)
    },
  }
}

async function administer(statement: string): Promise<void> {
  const client = new pg.Client(process.env.TEST_POSTGRES_URL)
  await client.connect()
  try {
    await client.query(statement)
  } finally {
    await client.end()
  }
}
