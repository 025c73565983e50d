// New agents of a structure. Its director adds them to any of its offices; a manager asks him, where the policy says so.
import { z } from 'zod'
import type { Stored } from '@/core/database/documents'
import { normalizeStructurePolicy } from '@/core/people/structurePolicy'
import type { Struktura } from '@/core/records/organization'
import { officesOf } from '../../../access/actor'
import { approveAgent, askForAgent, inviteAgain, listAgentRequests, rejectAgent } from '../../../teams/agentRequests'
import { addAgent, readNewAgent } from '../../../teams/newAgents'
import { structureRefusal } from '../../../teams/structureRefusal'
import type { Call } from '../../frame/serverFunction'

const typed = z.string().max(200).default('')
const wniosekId = z.string().regex(/^[\w-]{1,100}$/)

export const agentActions = [
  z.object({ akcja: z.literal('wnioskiAgentow') }),
  z.object({
    akcja: z.literal('dodajAgenta'),
    imie: typed,
    nazwisko: typed,
    email: typed,
    telefon: typed,
    orgId: typed,
  }),
  z.object({ akcja: z.literal('zatwierdzAgenta'), wniosekId }),
  z.object({ akcja: z.literal('odrzucAgenta'), wniosekId, powod: z.string().trim().max(300).default('') }),
  z.object({ akcja: z.literal('ponowZaproszenie'), wniosekId }),
] as const

export type AgentAction = z.output<(typeof agentActions)[number]>

export async function manageAgents(
  call: Call<'signed-in'>,
  structure: Stored<Struktura>,
  action: AgentAction,
): Promise<object | void> {
  const { caller } = call
  const directs = caller.actors.some((actor) => actor.structure?.id === structure.id) || caller.isSuperAdmin
  if (action.akcja === 'wnioskiAgentow') {
    const managed = caller.actors.map((actor) => actor.managedOffice).find((id) => id && belongs(structure, id))
    if (!directs && !managed) throw structureRefusal('brak_uprawnien')
    return { wnioski: await listAgentRequests(call, structure.id, directs ? null : managed!) }
  }

  if (action.akcja === 'dodajAgenta') {
    if (directs && !belongs(structure, action.orgId)) throw structureRefusal('biuro')
    if (!directs) demandMayAsk(call, structure, action.orgId)
    const agent = readNewAgent(action)
    if (!directs) return askForAgent(call, caller, structure.id, agent)
    const { zaproszenie } = await addAgent(call, caller, agent)
    return { zaproszenie }
  }

  if (!directs) throw structureRefusal('brak_uprawnien')
  switch (action.akcja) {
    case 'zatwierdzAgenta':
      return { zaproszenie: await approveAgent(call, caller, structure.id, action.wniosekId) }
    case 'odrzucAgenta':
      return rejectAgent(call, caller, structure.id, action.wniosekId, action.powod)
    case 'ponowZaproszenie':
      return { zaproszenie: await inviteAgain(call, structure.id, action.wniosekId) }
  }
}

function belongs(structure: Struktura, orgId: string): boolean {
  return officesOf(structure).includes(orgId)
}

function demandMayAsk({ caller }: Call<'signed-in'>, structure: Struktura, orgId: string): void {
  if (!caller.manages(orgId) || !belongs(structure, orgId)) throw structureRefusal('brak_uprawnien')
  const mode = normalizeStructurePolicy(structure.polityka).dodawanieAgentow
  if (mode !== 'zatwierdza') throw structureRefusal(mode === 'dyrektor' ? 'tylko_dyrektor' : 'tryb')
}
