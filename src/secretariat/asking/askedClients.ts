import { toLowerTrimmed } from '@/core/emails'
import { filterLeadsForSecretariat } from '@/core/people/delegationRules'
import type { Lead } from '@/core/records/lead'
import type { Delegation } from '@/core/records/secretariat'

/** The clients of this adviser whom he shares with his secretariat, by name. */
export function askedClients<L extends Lead>(leads: readonly L[], boss: Delegation | undefined): L[] {
  if (!boss) return []
  const address = toLowerTrimmed(boss.bossEmail)
  const own = leads.filter((lead) => !lead.deleted && toLowerTrimmed(lead.agentEmail) === address)
  return filterLeadsForSecretariat(own, [boss]).toSorted((a, b) => (a.name ?? '').localeCompare(b.name ?? '', 'pl'))
}
