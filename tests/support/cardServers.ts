// The real document store and its routes, with rules small enough to be checked by plain code.
import type { AddressInfo } from 'node:net'
import type { Pool } from 'pg'
import Fastify, { type FastifyInstance } from 'fastify'
import { anyOf, DatabaseError, documentIdIn, where } from '@/core/database/documents'
import type { Documents, Rights } from '@server/database/contract'
import { openDocumentStore } from '@server/database/openDocumentStore'
import { openPool } from '@server/database/postgres/openPostgres'
import { serveDatabase } from '@server/database/serveDatabase'
import { emptyDatabase } from '@server/testing/emptyDatabase'

/** Seen and changed by its owner and by whoever manages its office. Nobody may make one `forbidden`. */
export interface Card {
  owner: string
  office?: string
  amount?: number
  note?: string
  tags?: string[]
  forbidden?: boolean
}

/** In `people`, under the uid, which is also the token. */
export interface Person {
  manages?: string | null
}

export function mayTouch(uid: string, person: Person, card: Card): boolean {
  return card.owner === uid || (Boolean(person.manages) && card.office === person.manages)
}

const layouts = [
  { collection: 'cards', keys: ['owner', 'office', 'amount', 'tags', 'at'] },
  { collection: 'people', keys: ['manages'] },
  { collection: 'journals', keys: [] },
]

function rightsOf(uid: string, person: Person): Rights {
  const cards = anyOf(where('owner', '==', uid), person.manages ? where('office', '==', person.manages) : false)
  const read: Rights['read'] = ([collection]) => (collection === 'cards' ? cards : collection === 'journals')
  return {
    uid,
    read,
    count: read,
    readOnce: async () => false,
    trimming: () => null,
    isHeld: () => false,
    writesWait: false,
    mayWriteIn: () => true,
    async checkWrite({ path, before, after }) {
      const isForeign = path[0] === 'cards' && before && !mayTouch(uid, person, before as unknown as Card)
      if (isForeign || after?.forbidden) throw new DatabaseError('permission-denied')
      return after
    },
    dependsOn: [{ collection: ['people'], where: documentIdIn([uid]) }],
    validUntil: Infinity,
  }
}

export interface CardServers {
  ports: number[]
  documents: Documents
  pool: Pool
  close(): Promise<void>
}

/** So many servers on one empty database. */
export async function startCardServers(count = 1, addRoutes?: (app: FastifyInstance) => void): Promise<CardServers> {
  const database = await emptyDatabase()
  const servers: Awaited<ReturnType<typeof startServer>>[] = []
  while (servers.length < count) servers.push(await startServer(database.url, addRoutes))
  return {
    ports: servers.map(({ port }) => port),
    documents: servers[0].documents,
    pool: database.pool,
    async close() {
      await Promise.all(servers.map((server) => server.close()))
      await database.drop()
    },
  }
}

async function startServer(databaseUrl: string, addRoutes?: (app: FastifyInstance) => void) {
  const pool = openPool(databaseUrl)
  const store = await openDocumentStore({ pool, layouts, followers: [] })
  const app = Fastify({ forceCloseConnections: true })
  const identify = async (uid: string) => {
    const person = await store.asServer.find<Person>(['people', uid])
    return person && rightsOf(uid, person)
  }
  serveDatabase(app, { store, identify })
  addRoutes?.(app)
  await app.listen({ port: 0, host: '127.0.0.1' })
  return {
    port: (app.server.address() as AddressInfo).port,
    documents: store.asServer,
    async close() {
      await app.close()
      await store.close()
      await pool.end()
    },
  }
}
