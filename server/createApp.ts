import Fastify, { type FastifyInstance, type FastifyRequest, LogController } from 'fastify'
import { longestUploadMs } from '@/core/limits/fileRules'
import { isModestJson } from '@/core/limits/isModestJson'
import { limits } from '@/core/database/wire'
import { letOthersIn } from './database/letOthersIn'
import { Refusal } from './functions/frame/Refusal'
import { refuse } from './functions/frame/refuse'
import { answering, say } from './say'
import type { Settings } from './settings'

/** What anybody may send to any address. Whatever takes more says so, and asks first who is sending it. */
export const strangersBodyBytes = 64 * 1024
/** A body of nothing but wrong values takes far longer to check than its length tells, also that of a large file. */
const mostJsonValues = 10_000

declare module 'fastify' {
  interface FastifyContextConfig {
    /** What this address takes in place of `mostJsonValues`. */
    jsonValues?: number
  }
}

const yearSeconds = 365 * 24 * 60 * 60

/** The web server with what holds for every address. */
export function createApp(settings: Settings): FastifyInstance {
  const app = Fastify({
    logger: { level: settings.LOG_LEVEL },
    // Addresses may hold secrets, and so stay out of the log.
    logController: new LogController({ disableRequestLogging: true }),
    trustProxy: (_address, hop) => hop < settings.TRUSTED_PROXIES,
    forceCloseConnections: true,
    requestTimeout: longestUploadMs,
    bodyLimit: strangersBodyBytes,
  })
  const parseJson = app.getDefaultJsonParser('error', 'error')
  app.removeContentTypeParser('application/json')
  // Several large bodies may end at one moment. They are read one after the other, and others go on between them.
  let lastTurn = Promise.resolve()
  app.addContentTypeParser(
    'application/json',
    { parseAs: 'buffer' },
    async (request: FastifyRequest, bytes: Buffer) => {
      if (bytes.length > strangersBodyBytes) await (lastTurn = lastTurn.then(() => letOthersIn(bytes.length)))
      const text = bytes.toString()
      const values = request.routeOptions.config.jsonValues ?? mostJsonValues
      if (!isModestJson(text, { ...limits.message, values }))
        throw answering(request, () => new Refusal(400, say('server.wrongInput')))
      return new Promise((resolve, reject) => {
        void parseJson(request, text, (error, body) => (error ? reject(error) : resolve(body)))
      })
    },
  )
  // Reading the body loses it, so it is set twice.
  app.addHook('onRequest', (request, _reply, done) => answering(request, done))
  app.addHook('preValidation', (request, _reply, done) => answering(request, done))
  app.setErrorHandler((error, _request, reply) => refuse(reply, error))

  app.addHook('onRequest', async (request, reply) => {
    reply.headers({ 'x-content-type-options': 'nosniff', 'referrer-policy': 'no-referrer' })
    if (settings.PUBLIC_URL.startsWith('https:')) reply.header('strict-transport-security', `max-age=${yearSeconds}`)

    // The phone shell holds the page itself, under an origin of its own.
    const { origin } = request.headers
    // An office's own web page may hand in leads with the office's key.
    const isOpenToAll = request.url.startsWith('/fn/inboundLead')
    if (!origin || !(isOpenToAll || settings.SHELL_ORIGINS.includes(origin))) return
    reply.headers({
      vary: 'origin',
      'access-control-allow-origin': origin,
      'access-control-allow-methods': 'GET, POST, PUT, DELETE',
      'access-control-allow-headers': request.headers['access-control-request-headers'] ?? '',
      'access-control-expose-headers': '*',
    })
    if (request.method === 'OPTIONS') return reply.status(204).send()
  })

  // Fastify answers HEAD by dropping the body, but fails on a whole `Response`. Calendar and mail programs ask so.
  app.addHook('onSend', async (request, reply, payload) => {
    if (request.method !== 'HEAD' || !(payload instanceof Response)) return payload
    reply.status(payload.status).headers(Object.fromEntries(payload.headers))
    return payload.body ?? ''
  })
  return app
}
