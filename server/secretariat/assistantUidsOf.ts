/*
 * Finds who serves an adviser at a given moment. Delegations are narrowed in steps: the query by
 * adviser and status, then isDelegationActive by `now`, then the assistant's own profile.
 * assistantUidsOf builds on that list, can narrow it further by client, and keeps only the uids.
 */
import { allOf, where } from '@/core/database/documents'
import { delegationsCollection, userPath } from '@/core/database/paths'
import { isDelegationActive, isLeadServedBySecretariat } from '@/core/people/delegationRules'
import type { LeadFields } from '@/core/records/lead'
import type { Delegation } from '@/core/records/secretariat'
import type { UserProfile } from '@/core/records/user'
import type { Reader } from '../database/contract'

/** The access of those who serve the adviser at this moment. Whoever is switched off serves nobody. */
export async function assistantsOf(documents: Reader, bossUid: string, now: Date): Promise<Delegation[]> {
  const granted = allOf(where('bossUid', '==', bossUid), where('status', '==', 'active'))
  const delegations = await documents.list<Delegation>([delegationsCollection], [granted])
  const serving = []
  // Profiles are read one by one, and only for delegations that are active at `now`.
  for (const one of delegations.filter((delegation) => isDelegationActive(delegation, now))) {
    const assistant = await documents.find<UserProfile>(userPath(one.assistantUid))
    // An assistant without a stored profile is left out just like a blocked one.
    if (assistant && !assistant.isBlocked) serving.push(one)
  }
  return serving
}

/** With a client, those with whom the adviser shares him. */
export async function assistantUidsOf(
  documents: Reader,
  bossUid: string,
  now: Date,
  client?: Pick<LeadFields, 'secretariatMode'> | null,
): Promise<string[]> {
  // Without a client, or with null, nobody is filtered out. A uid comes once for each serving
  // delegation, so two for one assistant give it twice.
  const assistants = await assistantsOf(documents, bossUid, now)
  return assistants
    .filter((one) => !client || isLeadServedBySecretariat(client, one))
    .map(({ assistantUid }) => assistantUid)
}
