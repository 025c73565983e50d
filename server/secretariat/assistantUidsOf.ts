import { allOf, where } from '@/core/database/documents'
import { delegationsCollection } from '@/core/paths'
import { isDelegationActive } from '@/core/people/delegationRules'
import type { Delegation } from '@/core/records/secretariat'
import type { Reader } from '../database/contract'

/** Those who serve the adviser at this moment. */
export async function assistantUidsOf(documents: Reader, bossUid: string, now: Date): Promise<string[]> {
  const granted = allOf(where('bossUid', '==', bossUid), where('status', '==', 'active'))
  const delegations = await documents.list<Delegation>([delegationsCollection], [granted])
  return delegations.filter((delegation) => isDelegationActive(delegation, now)).map(({ assistantUid }) => assistantUid)
}
