import { setTimeout as sleep } from 'node:timers/promises'
import type { FastifyInstance } from 'fastify'
import type { Pool } from 'pg'

const patienceMs = 3000

/** `GET /health`, for whatever watches over the server: 200 when its database answers, else 503. */
export function serveHealth(app: FastifyInstance, pool: Pool): void {
  let asked: Promise<boolean> | null = null

  app.get('/health', async (_request, reply) => {
    // Of a database that has fallen silent nobody asks twice.
    asked ??= pool
      .query('select 1')
      .then(
        () => true,
        () => false,
      )
      .finally(() => (asked = null))
    const isWell = await Promise.race([asked, sleep(patienceMs, false)])
    return reply
      .status(isWell ? 200 : 503)
      .header('cache-control', 'no-store')
      .send({ database: isWell })
  })
}
