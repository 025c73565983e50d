import { z } from 'zod'
import { organizationPath } from '@/core/database/paths'
import { maskLeadForManager } from '@/core/leads/maskLead'
import type { OtherRecords } from '@/core/leads/otherRecords'
import type { Organization } from '@/core/records/organization'
import { officeIdOf } from '@/core/people/roles'
import { ownsOrManagesLead } from '../../access/leadRights'
import { leadFor } from '../frame/leadFor'
import { serverFunction } from '../frame/serverFunction'
import { recordsAtContact } from './gdprOtherRecords/recordsAtContact'

/** Whoever asks to be forgotten may stand elsewhere too. Asked by his card, so that nobody can look up a number. */
export default serverFunction({
  caller: 'signed-in',
  refusesVisits: true,
  body: z.object({ leadId: z.string().min(1) }),
  async handle(call): Promise<OtherRecords> {
    const { caller, documents } = call
    const lead = await leadFor(call, ownsOrManagesLead)
    const { cards, calls } = await recordsAtContact(call, lead)
    const office = await documents.find<Organization>(organizationPath(officeIdOf(lead)))
    return {
      cards: cards.map((card) => {
        const { name, fullName, companyName } = maskLeadForManager(card, caller, true, office)
        const isDeletedForGood = card.deleted && card.isSystemHidden === true
        return {
          ...{ id: card.id, name: name || fullName || companyName || '' },
          ...{ agentEmail: card.agentEmail ?? '', isDeletedForGood },
        }
      }),
      calls: calls.map(({ id, fromName, createdAt }) => ({ id, name: fromName, createdAt })),
    }
  },
})
