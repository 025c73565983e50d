import { z } from 'zod'
import { hasPilotAccess } from '@/core/people/rollout'
import { systemConfigPath } from '@/core/database/paths'
import type { SystemConfig } from '@/core/records/systemConfig'
import { say } from '../../say'
import { Refusal } from '../frame/Refusal'
import { type Call, serverFunction } from '../frame/serverFunction'
import { accessActions, accessBody } from './panelKlientaAgent/access'
import { requestActions, requestBody } from './panelKlientaAgent/requests'
import { withdrawalBody, withdrawDocument } from './panelKlientaAgent/withdrawDocument'

/** The agent's side of the clients' portal, for those to whom it is open already. */
export default serverFunction({
  caller: 'signed-in',
  body: z.union([accessBody, requestBody, withdrawalBody]),
  refusesVisits: (body) =>
    ['zaprosWielu', 'prosbaStatus', 'prosbaPrzekaz'].includes(body.akcja) || (body.akcja === 'zapros' && !body.podglad),
  async handle(call) {
    const { body } = call
    await demandPilot(call)
    switch (body.akcja) {
      case 'stan':
        return accessActions.state({ ...call, body })
      case 'zapros':
        return accessActions.invite({ ...call, body })
      case 'podglad':
        return accessActions.preview({ ...call, body })
      case 'wstrzymaj':
      case 'wznow':
        return accessActions.changeStatus({ ...call, body })
      case 'kandydaci':
        return accessActions.candidates({ ...call, body })
      case 'zaprosWielu':
        return accessActions.inviteMany({ ...call, body })
      case 'skrzynka':
        return requestActions.inbox({ ...call, body })
      case 'prosbaStatus':
        return requestActions.changeStatus({ ...call, body })
      case 'prosbaPrzekaz':
        return requestActions.handOver({ ...call, body })
      case 'dokumentCofnij':
        return withdrawDocument({ ...call, body })
      case 'polisaPrzeniesiona':
        return requestActions.policyTaken({ ...call, body })
    }
  },
})

async function demandPilot({ caller, documents }: Pick<Call<'signed-in'>, 'caller' | 'documents'>): Promise<void> {
  const konfig = (await documents.find<SystemConfig>(systemConfigPath()))?.panelKlienta
  const isOpen = caller.actors.some(({ isSuperAdmin, email, orgId }) =>
    hasPilotAccess({ superAdmin: isSuperAdmin, email, orgId, konfig, tryb: 'pomocnik' }),
  )
  if (!isOpen) throw new Refusal(403, say('panelKlienta.skrzynka.wylaczona'))
}
