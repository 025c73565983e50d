/*
 * Connects the store to a Fastify server in two ways: a WebSocket for live lists and calls, and a
 * POST route that streams long lists compressed. Both draw on one `FairShares`, so what an account
 * does on one way counts against it on the other. Changes from the engine's feed go to the rights
 * watch and then to the live lists, while timers tell positions and drop dead connections until
 * the server closes.
 */
import type { Duplex } from 'node:stream'
import type { FastifyInstance } from 'fastify'
import { WebSocketServer } from 'ws'
import { DatabaseError, type DatabaseErrorCode } from '@/core/database/documents'
import { invalidArgument } from '@/core/database/storedValues'
import { limits, listPath, socketPath } from '@/core/database/wire'
import type { Identify, Rights } from './contract'
import { LiveLists } from './live/LiveLists'
import type { Engine, OpenDocumentStore } from './openDocumentStore'
import { Connection } from './serving/Connection'
import { errorCodeFor } from './serving/errorCodeFor'
import { FairShares } from './serving/FairShares'
import { ListDownloads, type ListEncoding } from './serving/ListDownloads'
import { checkedListQuery } from './serving/messages'
import { RightsWatch } from './serving/RightsWatch'

const tellPositionEveryMs = 2000
/**
 * A connection is pinged in one round and cut off in the next if no pong came, so a vanished
 * browser is gone after two minutes at most.
 */
const dropSilentEveryMs = 60_000

const longestQueryBytes = 256 * 1024

/**
 * A code that is not listed here is answered with 503.
 */
const statuses: Partial<Record<DatabaseErrorCode, number>> = {
  'invalid-argument': 400,
  unauthenticated: 401,
  'permission-denied': 403,
}

interface Options {
  store: OpenDocumentStore
  identify: Identify
}

/** Opens the store to browsers, as `core/database/wire` describes. */
export function serveDatabase(app: FastifyInstance, { store, identify }: Options): void {
  const shares = new FairShares()
  serveSocket(app, store.engine, identify, shares)
  serveLongLists(app, store.engine, identify, shares)
}

function serveSocket(app: FastifyInstance, engine: Engine, identify: Identify, shares: FairShares): void {
  const lists = new LiveLists(engine.reads.sql, engine.feed)
  const rightsWatch = new RightsWatch(engine, identify)
  // Rights come first, so that a change which alters somebody's rights can pause his lists before
  // the same change is handed to them.
  const stopListening = engine.feed.listen((changes) => {
    rightsWatch.check(changes)
    lists.apply(changes)
  })

  // The socket server is told not to track its clients, so this set is what the timers and the
  // shutdown go through.
  const connections = new Set<Connection>()
  const sockets = new WebSocketServer({ noServer: true, clientTracking: false, maxPayload: limits.messageBytes })
  app.server.on('upgrade', (request, stream, head) => {
    if (request.url?.split('?')[0] !== socketPath) {
      // Where no other listener could take it, the request would hang for good.
      if (app.server.listenerCount('upgrade') === 1) stream.destroy()
      return
    }
    sockets.handleUpgrade(request, stream, head, (socket) => {
      const connection = new Connection(socket, { engine, lists, rightsWatch, shares })
      connections.add(connection)
      // Bytes are counted on the raw stream because a `message` event comes only once a whole
      // message has been held in memory.
      limitGreeting(stream, connection)
      socket.on('close', () => connections.delete(connection))
    })
  })

  const timers = [
    setInterval(() => {
      // Without its database the server is of no use to a browser, which knows how to do without a server.
      if (engine.feed.isCutOff) connections.forEach((connection) => connection.terminate())
      else connections.forEach((connection) => connection.tellPosition())
    }, tellPositionEveryMs).unref(),
    setInterval(() => connections.forEach((connection) => connection.dropIfSilent()), dropSilentEveryMs).unref(),
  ]
  // Closing the socket server leaves open sockets alone, so each connection has to be ended here
  // as well.
  app.addHook('preClose', async () => {
    timers.forEach(clearInterval)
    stopListening()
    sockets.close()
    for (const connection of connections) connection.terminate()
  })
}

/** Whoever has not said who he is may not fill the memory with a message that has no end. */
function limitGreeting(stream: Duplex, connection: Connection): void {
  let received = 0
  const count = (chunk: Buffer) => {
    received += chunk.length
    // The listener takes itself off with the first chunk after the greeting; from then on only
    // `maxPayload` limits a message.
    if (connection.isGreeted) stream.off('data', count)
    else if (received > limits.greetingBytes) connection.terminate()
  }
  stream.on('data', count)
}

function serveLongLists(app: FastifyInstance, engine: Engine, identify: Identify, shares: FairShares): void {
  const downloads = new ListDownloads(engine)

  // A missing header, another scheme and a token that `identify` does not accept all end in the
  // same `unauthenticated`.
  async function rightsOf(authorization: string | undefined): Promise<Rights> {
    const token = authorization?.match(/^Bearer (.+)$/)?.[1]
    const rights = token && (await identify(token))
    if (!rights) throw new DatabaseError('unauthenticated')
    return rights
  }

  async function download(rights: Rights, body: unknown, encoding: ListEncoding) {
    const query = checkedListQuery(body)
    if (query.limit !== undefined) throw invalidArgument('A list with a limit comes over the socket')
    if (rights.isHeld(query.collection)) throw new DatabaseError('unavailable')
    // Worked out before a share is taken, so a query that is refused here uses up no place.
    const selection = engine.reads.liveSelection(rights, query)
    // With 0 bytes asked, the places depend on the account's usual size: a new account starts at
    // 50,000, which makes 1 + 1 = 2 of 4 places.
    const endShare = await shares.begin(rights.uid, 0)
    try {
      const { lines, isRead } = downloads.open(selection, encoding, rights.uid)
      // The share covers the database's work, not the browser's taking, so a slow reader does not
      // hold up his account's other calls.
      void isRead.then(() => endShare())
      return lines
    } catch (error) {
      // `open` throws when the account has too many untaken downloads. Without this its places
      // would stay taken for good.
      endShare()
      throw error
    }
  }

  app.post(
    listPath,
    { bodyLimit: longestQueryBytes, config: { jsonValues: limits.message.values } },
    async (request, reply) => {
      reply.header('cache-control', 'no-store')
      const encoding = /\bbr\b/.test(String(request.headers['accept-encoding'])) ? 'br' : 'gzip'
      try {
        // Only a failure before the stream is handed over can still become a status; a later one
        // shows by the missing last line.
        const lines = await download(await rightsOf(request.headers.authorization), request.body, encoding)
        return reply.type('application/x-ndjson').header('content-encoding', encoding).send(lines)
      } catch (error) {
        const code = errorCodeFor(error, engine.report, 'opening a long list')
        return reply.code(statuses[code] ?? 503).send({ code })
      }
    },
  )
}
