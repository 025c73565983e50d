import { isOwnLead } from '@/core/leads/leadAccess'
import { filterLeadsForSecretariat } from '@/core/people/delegationRules'
import type { Lead } from '@/core/records/lead'
import type { Delegation, RequestKind } from '@/core/records/secretariat'

/** Whoever stands in for a colleague has no right to his clients: he can answer, but nothing would follow from it. */
export const answeredOnly: readonly RequestKind[] = ['decision', 'info']

/** The clients of this adviser whom he shares with his secretariat, by name. */
export function askedClients<L extends Lead>(leads: readonly L[], boss: Delegation | undefined): L[] {
  if (!boss) return []
  const adviser = { uid: boss.bossUid, email: boss.bossEmail }
  const own = leads.filter((lead) => !lead.deleted && isOwnLead(lead, adviser))
  return filterLeadsForSecretariat(own, [boss]).toSorted((a, b) => (a.name ?? '').localeCompare(b.name ?? '', 'pl'))
}
