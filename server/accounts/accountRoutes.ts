/*
 * Registers account endpoints on Fastify through three nested wrappers. The innermost validates
 * the body and reads the bearer token, the next turns that token into a session, and the outermost
 * narrows which sessions may pass. A handler therefore runs only after its wrapper's checks, and a
 * refusal thrown at any layer ends up in the route's error handler.
 */
import type { FastifyInstance } from 'fastify'
import type { z } from 'zod'
import { refuse } from '../functions/frame/refuse'
import { originOf } from '../originOf'
import type { AccountContext } from './accountContext'
import { authRefusal } from './authRefusal'
import type { Session } from './session'
import { checkToken, describeAccount } from './sessions'

interface Asked {
  ip: string
  /** As limits count it. */
  origin: string
  token: string
}

type AddRoute<Known> = <Body>(
  path: string,
  schema: z.ZodType<Body>,
  handle: (request: Asked & Known & { body: Body }) => Promise<object | void>,
) => void

/** Adds POST routes under `/accounts/`, by who may call them. */
export interface AccountRoutes {
  forAnyone: AddRoute<unknown>
  /** Also for a session that has been ended. */
  forAnySession: AddRoute<{ session: Session }>
  /** For the account's holder, not during a support visit. Without an answer of its own it gives the account. */
  forHolder: AddRoute<{ session: Session }>
}

export function accountRoutes(app: FastifyInstance, context: AccountContext): AccountRoutes {
  const forAnyone: AccountRoutes['forAnyone'] = (path, schema, handle) => {
    app.post(`/accounts/${path}`, {
      bodyLimit: 16 * 1024,
      errorHandler: (error, _, reply) => void refuse(reply, error),
      async handler(request, reply) {
        reply.header('cache-control', 'no-store')
        // A request without a body is checked as an empty object, so a schema with no required
        // fields accepts it.
        const parsed = schema.safeParse(request.body ?? {})
        if (!parsed.success) throw authRefusal('auth/invalid-argument')
        // A missing header gives an empty token, which is not refused here because open routes may
        // be called without one.
        const token = request.headers.authorization?.replace(/^Bearer /, '') ?? ''
        return (await handle({ body: parsed.data, ip: request.ip, origin: originOf(request.ip), token })) ?? {}
      },
    })
  }

  const forAnySession: AccountRoutes['forAnySession'] = (path, schema, handle) =>
    forAnyone(path, schema, async (request) => {
      const session = await checkToken(context, request.token)
      if (!session) throw authRefusal('auth/user-token-expired')
      return handle({ ...request, session })
    })

  const forHolder: AccountRoutes['forHolder'] = (path, schema, handle) =>
    forAnySession(path, schema, async (request) => {
      // Needed because the wrapper beneath lets ended sessions through.
      if (request.session.isEnded) throw authRefusal('auth/user-token-expired')
      if (request.session.visit) throw authRefusal('auth/operation-not-allowed')
      // The account is described after the handler finishes, so the answer is read once its work
      // is done.
      return (await handle(request)) ?? { account: await describeAccount(context, request.token) }
    })

  return { forAnyone, forAnySession, forHolder }
}
