import { randomUUID } from 'node:crypto'
import { userPath } from '@/core/database/paths'
import type { UserProfile } from '@/core/records/user'
import { createServer, type Server, type ServerOptions } from '../createServer'
import type { Documents } from '../database/contract'
import { openPool } from '../database/postgres/openPostgres'
import { freePort } from '../freePort'
import { type OutboxMessage, readOutbox } from '../providers/outbox'
import { type Environment, readSettings } from '../settings'
import { emptyDatabase } from './emptyDatabase'

export interface TestPerson {
  uid: string
  email: string
  token: string
}

export interface TestServer extends Server {
  url: string
  /** Give it as `DATABASE_URL` to start a second server on the same data. */
  databaseUrl: string
  /**
   * Somebody with a verified login `<name>@kelvo.example`, a session and a profile: an adviser of the office `biuro`
   * unless the fields say otherwise, or none at all with null. "owner" is the super administrator.
   */
  addPerson(name: string, profile?: Partial<UserProfile> | null, password?: string): Promise<TestPerson>
  /** The documents with the rights that this person has at this moment. */
  documentsOf(person: TestPerson): Promise<Documents>
  /** Calls a function by its name, or a route by its path. */
  call(
    person: TestPerson | null,
    name: string,
    body?: object,
  ): Promise<{ status: number; answer: Record<string, unknown> }>
  /** Newest first. */
  outbox(): Promise<OutboxMessage[]>
}

export interface TestServerOptions extends ServerOptions {
  settings?: Environment
}

/** The whole back end on a free port and an empty database. Jobs run only when called, unless `jobsByHand` is false. */
export async function startTestServer({
  settings: given = {},
  ...options
}: TestServerOptions = {}): Promise<TestServer> {
  const own = given.DATABASE_URL ? null : await emptyDatabase()
  const databaseUrl = given.DATABASE_URL ?? own!.url
  const pool = own?.pool ?? openPool(databaseUrl)
  const PORT = given.PORT ?? String(await freePort())
  const settings = readSettings({ TEST_PROVIDERS: '1', LOG_LEVEL: 'error', ...given, PORT, DATABASE_URL: databaseUrl })
  const server = await createServer(settings, pool, { jobsByHand: true, ...options })
  await server.app.listen({ port: settings.PORT, host: '127.0.0.1' })
  const url = `http://localhost:${settings.PORT}`

  return {
    ...server,
    url,
    databaseUrl,
    async addPerson(name, profile = {}, password) {
      const email = `${name.toLowerCase()}@kelvo.example`
      const { uid } = await server.accounts.createAccount({
        uid: `${name}-${randomUUID().slice(0, 8)}`,
        email,
        password,
        name,
        emailVerified: true,
      })
      const defaults = { email, name, role: 'Doradca', orgId: 'biuro', phone: '+48600100200', status: 'active' }
      if (profile) await server.documents.set(userPath(uid), { ...defaults, ...profile })
      return { uid, email, token: await server.accounts.openSession(uid) }
    },
    async documentsOf({ token }) {
      const caller = await server.identify(token)
      if (!caller) throw new Error('This person has no session.')
      return server.store.as(caller)
    },
    async call(person, name, body = {}) {
      const response = await fetch(url + (name.startsWith('/') ? name : `/fn/${name}`), {
        method: 'POST',
        headers: { 'content-type': 'application/json', ...(person && { authorization: `Bearer ${person.token}` }) },
        body: JSON.stringify(body),
      })
      const isPage = response.headers.get('content-type')?.includes('html')
      return { status: response.status, answer: isPage ? await response.text() : await response.json() }
    },
    outbox: () => readOutbox(server.documents),
    async close() {
      await server.close()
      await (own ? own.drop() : pool.end())
    },
  }
}
