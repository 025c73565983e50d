/*
 * Turns the token of a request into a caller and refuses him unless he meets the function's
 * demands. The order matters: first who he is, then whether his account is in good standing, and
 * only then his rights.
 */
import type { FastifyRequest } from 'fastify'
import type { Caller } from '../../access/caller'
import type { Identify } from '../../database/contract'
import { say } from '../../say'
import { Refusal } from './Refusal'
import type { ServerFunction } from './serverFunction'

type Demands = Pick<ServerFunction, 'caller' | 'admits' | 'tokenHeader' | 'refusesVisits'>

/** The signed-in person behind a request, if he is what the function demands. */
export async function proveCaller(
  request: FastifyRequest,
  identify: Identify<Caller>,
  demands: Demands = { caller: 'signed-in' },
): Promise<Caller> {
  // Node gives incoming header names in lower case, so the configured name must be lowered to be
  // found.
  const token = demands.tokenHeader
    ? request.headers[demands.tokenHeader.toLowerCase()]
    : request.headers.authorization?.match(/^Bearer (.+)$/)?.[1]
  // A header can also be missing or come as a list; whatever is not one string counts as not
  // signed in.
  const caller = typeof token === 'string' ? await identify(token) : null
  if (!caller) throw new Refusal(401, say('server.signInNeeded'))

  // An ended account gets the same 401 as no sign-in at all. Other standings get 403, unless the
  // function admits them by name, as one that serves people without a profile does.
  if (caller.standing !== 'good' && !demands.admits?.includes(caller.standing)) {
    throw caller.standing === 'ended'
      ? new Refusal(401, say('server.signInNeeded'))
      : new Refusal(403, say('server.accountNotReady'))
  }
  if (demands.caller === 'super-admin' && !caller.isSuperAdmin) throw new Refusal(403, say('server.noRight'))
  if (demands.refusesVisits === true && caller.visits) throw new Refusal(403, say('server.notInSupportSession'))
  return caller
}
