import type { FastifyRequest } from 'fastify'
import { translate } from '@/core/text'
import type { Caller } from '../../access/caller'
import type { Identify } from '../../database/contract'
import { Refusal } from './Refusal'
import type { ServerFunction } from './serverFunction'

type Demands = Pick<ServerFunction, 'caller' | 'admits' | 'tokenHeader' | 'refusesVisits'>

/** The signed-in person behind a request, if he is what the function demands. */
export async function proveCaller(
  request: FastifyRequest,
  identify: Identify<Caller>,
  demands: Demands = { caller: 'signed-in' },
): Promise<Caller> {
  const token = demands.tokenHeader
    ? request.headers[demands.tokenHeader.toLowerCase()]
    : request.headers.authorization?.match(/^Bearer (.+)$/)?.[1]
  const caller = typeof token === 'string' ? await identify(token) : null
  if (!caller) throw new Refusal(401, translate('server.signInNeeded'))

  if (caller.standing !== 'good' && !demands.admits?.includes(caller.standing)) {
    throw caller.standing === 'ended'
      ? new Refusal(401, translate('server.signInNeeded'))
      : new Refusal(403, translate('server.accountNotReady'))
  }
  if (demands.caller === 'super-admin' && !caller.isSuperAdmin) throw new Refusal(403, translate('server.noRight'))
  if (demands.refusesVisits && caller.visits) throw new Refusal(403, translate('server.notInSupportSession'))
  return caller
}
