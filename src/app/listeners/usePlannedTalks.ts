import type { Stored } from '@/core/database/documents'
import { oneToOneTalksCollection } from '@/core/database/paths'
import { czyMenadzerBiura } from '@/core/people/roles'
import type { Rozmowa1na1 } from '@/core/records/team'
import type { SessionUser } from '@/core/records/user'
import { where } from '@/platform/database'
import { useList } from '@/ui/useLive'

/** The planned talks of an agent with his manager; for a manager those of his office. */
export function usePlannedTalks({
  uid,
  orgId,
  role,
}: Pick<SessionUser, 'uid' | 'orgId' | 'role'>): readonly Stored<Rozmowa1na1>[] {
  const whose = czyMenadzerBiura(role, orgId) ? where('orgId', '==', orgId) : where('agentUid', '==', uid)
  return useList<Rozmowa1na1>([oneToOneTalksCollection], [whose, where('status', '==', 'zaplanowana')]).records
}
