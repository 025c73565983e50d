import type { FastifyRequest } from 'fastify'
import type { z } from 'zod'
import type { AiFunctionKey } from '@/core/ai/aiFunctions'
import type { Caller } from '../../access/caller'
import type { Documents } from '../../database/contract'
import type { Services } from '../../services'
import type { Throttle } from './throttle'

export type Proof = 'anyone' | 'signed-in' | 'super-admin'

export interface Call<P extends Proof = Proof, Body = unknown, Query = unknown> extends Services {
  body: Body
  query: Query
  /** The named segments of `route`. */
  params: Record<string, string>
  caller: P extends 'anyone' ? null : Caller
  /** The documents with the caller's rights: what he may not read or change fails, and is answered with 403. */
  asCaller: P extends 'anyone' ? null : Documents
  /** Where the call came from, as limits count it (`originOf`). */
  origin: string
  /** Aborted when the caller hangs up or the time is over. */
  signal: AbortSignal
  request: FastifyRequest
}

export interface ServerFunction<P extends Proof = Proof, Body = unknown, Query = unknown> {
  /** POST unless stated. */
  method?: 'GET' | 'POST' | ('GET' | 'POST')[]
  /** An address of its own, such as `/api/potwierdz` or `/e/:code.gif`, in place of `/fn/<file name>`. */
  route?: string
  caller: P
  /** Accounts in good standing may always call; these may too. */
  admits?: readonly Caller['standing'][]
  /** The header that carries the bare token, in place of `Authorization: Bearer`. */
  tokenHeader?: string
  /** For account, medical, money, key, export and forget functions, and for what reaches others. */
  refusesVisits?: true | ((body: NoInfer<Body>) => boolean)
  /** The office switch under which the call falls. */
  aiSwitch?: AiFunctionKey | ((call: { body: NoInfer<Body>; request: FastifyRequest }) => AiFunctionKey)
  /** Counted per user; for `anyone`, per origin. */
  throttle?: Throttle
  /** 1 unless stated; for `anyone`, 64 KB. */
  maxMegabytes?: number
  /** JSON, or the text itself when it is sent as `text/plain`. */
  body?: z.ZodType<Body>
  query?: z.ZodType<Query>
  /** Gives the answer's fields (`ok` and `success` are added) or a whole `Response`; throws a `Refusal` to say no. */
  handle(call: Call<P, Body, Query>): Promise<object | void> | object | void
}

/** The default export of `server/functions/<subsystem>/<name>.ts`. */
export function serverFunction<P extends Proof, Body = unknown, Query = unknown>(
  description: ServerFunction<P, Body, Query>,
): ServerFunction<P, Body, Query> {
  return description
}
