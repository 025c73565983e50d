import pg, { type Pool, type PoolClient, type QueryResultRow } from 'pg'
import { DatabaseError } from '@/core/database/documents'

/** A statement with a `name` is prepared once a connection. Whatever goes wrong is an `SqlFailure`. */
export type Sql = <R extends QueryResultRow>(text: string, values?: unknown[], name?: string) => Promise<R[]>

/** To callers it is `unavailable`: it says nothing about what they asked for. */
export class SqlFailure extends DatabaseError {
  readonly sqlState: string

  constructor(cause: unknown) {
    super('unavailable', cause instanceof Error ? cause.message : undefined)
    this.sqlState = (cause as { code?: string }).code ?? ''
  }

  get isDeadlock(): boolean {
    return this.sqlState === '40P01'
  }

  /** The database will never take these values, for instance a key too long for its index. */
  get isAboutValues(): boolean {
    return /^(22|54)/.test(this.sqlState)
  }
}

function fail(cause: unknown): never {
  throw cause instanceof DatabaseError ? cause : new SqlFailure(cause)
}

const mostCharacters = 2 ** 28

export function sqlOn(database: Pool | PoolClient, most = mostCharacters): Sql {
  return (text, values, name) =>
    database.query({ text, values, name, types: upTo(most) }).then((result) => result.rows, fail)
}

/** One account can store more than fits into the memory, and then ask for all of it at once. */
function upTo(most: number): pg.CustomTypesConfig {
  let length = 0
  return {
    getTypeParser(type) {
      const parse = pg.types.getTypeParser(type)
      return (value: string) => {
        length += value.length
        if (length > most) throw new DatabaseError('resource-exhausted', 'The answer is too long for the memory')
        return parse(value)
      }
    },
  }
}

/** A transaction left open holds every list's position back, so the database ends it after ten seconds. */
export async function inTransaction<R>(pool: Pool, mode: string, run: (sql: Sql) => Promise<R>): Promise<R> {
  const client = await pool.connect().catch(fail)
  const sql = oneAtATime(sqlOn(client))
  try {
    await sql(`begin ${mode}; set local idle_in_transaction_session_timeout = '10s'`)
    const result = await run(sql)
    await sql('commit')
    client.release()
    return result
  } catch (error) {
    client.release(true)
    throw error
  }
}

function oneAtATime(sql: Sql): Sql {
  let last: Promise<unknown> = Promise.resolve()
  return <R extends QueryResultRow>(text: string, values?: unknown[], name?: string) => {
    const next = last.then(() => sql<R>(text, values, name))
    last = next.catch(() => {})
    return next
  }
}
