import { allOf, where } from '@/core/database/documents'
import { delegationsCollection } from '@/core/paths'
import { isDelegationActive, isLeadServedBySecretariat } from '@/core/people/delegationRules'
import type { LeadFields } from '@/core/records/lead'
import type { Delegation } from '@/core/records/secretariat'
import type { Reader } from '../database/contract'

/** Those who serve the adviser at this moment; with a client, those with whom he shares him. */
export async function assistantUidsOf(
  documents: Reader,
  bossUid: string,
  now: Date,
  client?: Pick<LeadFields, 'secretariatMode'> | null,
): Promise<string[]> {
  const granted = allOf(where('bossUid', '==', bossUid), where('status', '==', 'active'))
  const delegations = await documents.list<Delegation>([delegationsCollection], [granted])
  return delegations
    .filter((one) => isDelegationActive(one, now) && (!client || isLeadServedBySecretariat(client, one)))
    .map(({ assistantUid }) => assistantUid)
}
