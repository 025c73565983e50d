import { z } from 'zod'
import { structuresCollection } from '@/core/database/paths'
import type { Struktura } from '@/core/records/organization'
import { structureRefusal } from '../../teams/structureRefusal'
import { serverFunction } from '../frame/serverFunction'
import { agentActions, manageAgents } from './strukturaZarzadzaj/agents'
import { policyAction, setPolicy } from './strukturaZarzadzaj/policy'
import { changeStructure, createStructure, creation, structureActions } from './strukturaZarzadzaj/structures'

const ofStructure = z.object({ strukturaId: z.string().regex(/^[\w-]{1,200}$/) })

/** Everything that changes a structure of offices, and the new agents whom its director decides about. */
export default serverFunction({
  caller: 'signed-in',
  body: z.union([
    creation,
    ofStructure.and(z.discriminatedUnion('akcja', [policyAction, ...agentActions, ...structureActions])),
  ]),
  // Whoever helps a visited director sees his requests, but decides nothing for him.
  refusesVisits: ({ akcja }) => akcja !== 'wnioskiAgentow',
  async handle(call) {
    const { body, caller, documents } = call
    if (body.akcja === 'utworz') {
      if (!caller.isSuperAdmin) throw structureRefusal('brak_uprawnien')
      return createStructure(call, body.nazwa)
    }

    const structure = await documents.find<Struktura>([structuresCollection, body.strukturaId])
    if (!structure) throw structureRefusal('brak_uprawnien')
    switch (body.akcja) {
      case 'ustawPolityke':
        return setPolicy(call, structure, body)
      case 'usun':
      case 'dodajBiuro':
      case 'usunBiuro':
      case 'ustawDyrektora':
      case 'usunDyrektora':
        if (!caller.isSuperAdmin) throw structureRefusal('brak_uprawnien')
        return changeStructure(call, structure.id, body)
      default:
        return manageAgents(call, structure, body)
    }
  },
})
