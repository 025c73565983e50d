import { basename } from 'node:path'
import type { FastifyInstance, FastifyReply, FastifyRequest } from 'fastify'
import type { z } from 'zod'
import { type AiFunctionKey, isAiFunctionOn } from '@/core/ai/aiFunctions'
import { limits } from '@/core/database/wire'
import { places } from '@/core/limits/places'
import type { Caller } from '../../access/caller'
import { admitUpload, mostBytesOfAccount } from '../../admitUpload'
import { askedBy } from '../../apart/runApart'
import type { Identify } from '../../database/contract'
import { originOf } from '../../originOf'
import { say } from '../../say'
import type { Services } from '../../services'
import { strangersBodyBytes } from '../../createApp'
import { proveCaller } from './proveCaller'
import { Refusal } from './Refusal'
import type { ServerFunction } from './serverFunction'
import { enforceThrottle } from './throttle'

const files = import.meta.glob<{ default?: ServerFunction }>(['../*/*.ts', '!../frame/*', '!**/*.test.ts'], {
  eager: true,
})

function bodyLimitOf({ caller, maxMegabytes }: ServerFunction): number {
  if (!maxMegabytes && caller === 'anyone') return strangersBodyBytes
  return (maxMegabytes ?? 1) * 1024 * 1024
}

function hasLargeBody({ headers }: FastifyRequest): boolean {
  return 'transfer-encoding' in headers || Number(headers['content-length']) > strangersBodyBytes
}

/** One account's calls, but for those that wait for a model. No page has so many at once. */
const mostOfAccount = 10

/** By network address. An office may have several people behind one. */
const mostOfStrangers = 8

const timeoutMs = { plain: 30_000, ai: 180_000 }

/** Every default export in a subsystem's folder, by the name of its file. Files without one are their helpers. */
export const allFunctions: Record<string, ServerFunction> = Object.fromEntries(
  Object.entries(files).flatMap(([file, exports]) =>
    exports.default ? [[basename(file, '.ts'), exports.default]] : [],
  ),
)

export function serveFunctions(
  app: FastifyInstance,
  services: Services,
  identify: Identify<Caller>,
  functions = allFunctions,
): void {
  const callers = new WeakMap<FastifyRequest, Caller>()
  const placesOf = new Map<string, ReturnType<typeof places>>()
  /** Whoever calls a hundred times at once leaves the others their connections to the database. */
  function inPlace<R>(uid: string, run: () => Promise<R>): Promise<R> {
    const ofAccount = placesOf.get(uid) ?? places(mostOfAccount)
    placesOf.set(uid, ofAccount)
    return ofAccount(run)
  }

  async function prove(request: FastifyRequest, description: ServerFunction): Promise<void> {
    if (description.caller === 'anyone') return
    const caller = await proveCaller(request, identify, description)
    if (!callers.has(request)) request.log = request.log.child({ uid: caller.uid })
    callers.set(request, caller)
  }

  for (const [name, description] of Object.entries(functions)) {
    app.route({
      method: description.method ?? 'POST',
      url: description.route ?? `/fn/${name}`,
      bodyLimit: bodyLimitOf(description),
      // A part of a backup holds whole records.
      ...(description.caller === 'super-admin' && { config: { jsonValues: limits.message.values } }),
      // Strangers cannot make us take in a large body. But while it comes its sender may be blocked, or sign out.
      async onRequest(request, reply) {
        if (!hasLargeBody(request)) return
        if (description.caller === 'anyone') return admitUpload(reply, originOf(request.ip), 1, mostOfStrangers)
        await prove(request, description)
        const bytes = Number(request.headers['content-length']) || bodyLimitOf(description)
        admitUpload(reply, callers.get(request)!.uid, bytes, mostBytesOfAccount)
      },
      preHandler: (request) => prove(request, description),
      handler: (request, reply) => answer(name, description, callers.get(request) ?? null, request, reply),
      async onResponse(request, reply) {
        const caller = callers.get(request)
        const sizes = { bytesIn: request.headers['content-length'], bytesOut: reply.getHeader('content-length') }
        const outcome = { status: reply.statusCode, ms: Math.round(reply.elapsedTime), ...sizes }
        request.log.info({ function: name, office: caller?.orgId, ...outcome }, 'function')
      },
    })
  }

  async function answer(
    name: string,
    description: ServerFunction,
    caller: Caller | null,
    request: FastifyRequest,
    reply: FastifyReply,
  ): Promise<object> {
    const body = checked(description.body, request.body ?? {})
    const query = checked(description.query, request.query)
    const { aiSwitch, refusesVisits, throttle } = description
    if (caller?.visits && typeof refusesVisits === 'function' && refusesVisits(body)) {
      throw new Refusal(403, say('server.notInSupportSession'))
    }
    if (aiSwitch) checkAiSwitch(caller, typeof aiSwitch === 'string' ? aiSwitch : aiSwitch({ body, request }))
    const origin = originOf(request.ip)
    const account = caller?.uid ?? origin
    if (throttle) await enforceThrottle(services, [name, account], throttle)

    const params = request.params as Record<string, string>
    const asCaller = caller && services.store.as(caller)
    const call = { ...services, body, query, params, caller, asCaller, origin, request }
    const handle = () =>
      withinTime(reply, aiSwitch ? timeoutMs.ai : timeoutMs.plain, (signal) =>
        askedBy({ account, signal }, async () => description.handle({ ...call, signal })),
      )
    const result = await (caller && !aiSwitch ? inPlace(caller.uid, handle) : handle())
    reply.header('cache-control', 'no-store')
    return result instanceof Response ? result : { ok: true, success: true, ...result }
  }
}

function checked(schema: z.ZodType | undefined, input: unknown): unknown {
  if (!schema) return undefined
  const parsed = schema.safeParse(input)
  if (!parsed.success) throw new Refusal(400, say('server.wrongInput'))
  return parsed.data
}

function checkAiSwitch(caller: Caller | null, key: AiFunctionKey): void {
  if (!isAiFunctionOn(caller?.organization, key)) {
    throw new Refusal(403, say('server.aiSwitchedOff'), { blad: 'wylaczone' })
  }
}

async function withinTime<R>(reply: FastifyReply, ms: number, work: (signal: AbortSignal) => Promise<R>): Promise<R> {
  const stop = new AbortController()
  if (reply.raw.closed) stop.abort()
  reply.raw.once('close', () => stop.abort())
  let timer: NodeJS.Timeout | undefined
  const tooLate = new Promise<never>((_, reject) => {
    timer = setTimeout(() => {
      reject(new Refusal(502, say('server.tookTooLong')))
      stop.abort()
    }, ms)
  })
  try {
    return await Promise.race([work(stop.signal), tooLate])
  } finally {
    clearTimeout(timer)
  }
}
