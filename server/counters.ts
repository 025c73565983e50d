// Counts how often something happens, for limits. The counts lie in the database, so all servers share them.
import { createHash } from 'node:crypto'
import type { Pool } from 'pg'
import { changeSchema } from './database/schema'
import { Turns } from './database/writing/Turns'

export interface Rate {
  limit: number
  /** The window opens with the first count. */
  windowMs: number
}

export interface Verdict {
  isAllowed: boolean
  retryAfterSeconds: number
}

/** A key is a list such as `['sign-in', origin]`; only its hash is stored. */
export interface Counters {
  /** Counts one more, or as many as told, and says whether it is still within the limit. */
  take(key: readonly string[], rate: Rate, count?: number): Promise<Verdict>
  /** Whether one more would be allowed. */
  peek(key: readonly string[], rate: Rate): Promise<Verdict>
  /** Gives back one that was taken. */
  refund(key: readonly string[]): Promise<void>
  clear(key: readonly string[]): Promise<void>
  removeSpent(): Promise<void>
}

/** One that ends later than any can was opened while the clock was ahead, and must lock nobody out until then. */
const isOpen = (table: string) =>
  `${table}.until > now() and ${table}.until < now() + ($2::float8 + 60000) * interval '1 millisecond'`

const secondsLeft = 'ceil(extract(epoch from until - now()))::int as seconds'

export async function openCounters(pool: Pool): Promise<Counters> {
  await changeSchema(
    pool,
    'create table if not exists rate_counters (key text primary key, count int not null, until timestamptz not null)',
  )
  const hashed = (key: readonly string[]) => createHash('sha256').update(JSON.stringify(key)).digest('base64')
  const turns = new Turns()
  /** Whoever changes a count locks it: a burst of tries would have every connection wait for the same one. */
  function inTurn(key: readonly string[], statement: string, ...values: number[]) {
    const id = hashed(key)
    return turns.take([id], () => pool.query(statement, [id, ...values]))
  }
  const verdict = (isAllowed: boolean, seconds: number) => ({ isAllowed, retryAfterSeconds: isAllowed ? 0 : seconds })

  return {
    async take(key, { limit, windowMs }, count = 1) {
      const { rows } = await inTurn(
        key,
        `insert into rate_counters as stored values ($1, $3, now() + $2::float8 * interval '1 millisecond')
         on conflict (key) do update set
           count = case when ${isOpen('stored')} then stored.count + excluded.count else excluded.count end,
           until = case when ${isOpen('stored')} then stored.until else excluded.until end
         returning count, ${secondsLeft}`,
        windowMs,
        count,
      )
      return verdict(rows[0].count <= limit, rows[0].seconds)
    },
    async peek(key, { limit, windowMs }) {
      const { rows } = await inTurn(
        key,
        `select count, ${secondsLeft} from rate_counters where key = $1 and ${isOpen('rate_counters')}`,
        windowMs,
      )
      const [{ count, seconds } = { count: 0, seconds: 0 }] = rows
      return verdict(count < limit, seconds)
    },
    async refund(key) {
      await inTurn(key, 'update rate_counters set count = count - 1 where key = $1 and count > 0')
    },
    async clear(key) {
      await inTurn(key, 'delete from rate_counters where key = $1')
    },
    async removeSpent() {
      await pool.query('delete from rate_counters where until < now()')
    },
  }
}
