import { delegationDocId, delegationsCollection } from '@/core/database/paths'
import type { Delegation, DelegationScope } from '@/core/records/secretariat'
import type { TestPerson, TestServer } from '@server/testing/startTestServer'

type Party = Pick<TestPerson, 'uid' | 'email'>

/** Lets the assistant work for the adviser, as far as the scope goes. */
export async function addDelegation(
  { documents }: Pick<TestServer, 'documents'>,
  boss: Party,
  assistant: Party,
  scope: Partial<DelegationScope>,
): Promise<Delegation> {
  const delegation = {
    bossUid: boss.uid,
    bossEmail: boss.email,
    assistantUid: assistant.uid,
    assistantEmail: assistant.email,
    orgId: 'biuro',
    status: 'active',
    scope,
  } as Delegation
  await documents.set([delegationsCollection, delegationDocId(boss.uid, assistant.uid)], delegation)
  return delegation
}
