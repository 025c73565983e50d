import { leadPath } from '@/core/database/paths'
import type { Lead, LeadFields } from '@/core/records/lead'
import type { Caller } from '../../access/caller'
import { say } from '../../say'
import { Refusal } from './Refusal'
import type { Call } from './serverFunction'

/** The whole lead that a call names, if the caller has that right on it (one of `access/leadRights`). */
export async function leadFor(
  { body, caller, documents }: Call<'signed-in', { leadId: string }>,
  hasRight: (caller: Caller, lead: LeadFields) => boolean,
): Promise<Lead> {
  const lead = await documents.find<LeadFields>(leadPath(body.leadId))
  if (!lead) throw new Refusal(400, say('server.unknownRecord'))
  if (!hasRight(caller, lead)) throw new Refusal(403, say('server.noRight'))
  return lead
}
