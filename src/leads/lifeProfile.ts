// The writers of a lead's life profile. They never reject: they answer whether the change was stored.
import { applyOpportunityDecision } from '@/core/leads/opportunities'
import { leadPath } from '@/core/paths'
import type { LeadFields } from '@/core/records/lead'
import type { LifeFact, LifeProfile, OpportunityDecision, OpportunityKey } from '@/core/records/lifeProfile'
import { nowIso } from '@/core/time/today'
import { type Database, runTransaction } from '@/platform/database'

export function updateLifeProfileFacts(
  db: Database,
  leadId: string,
  change: (facts: LifeFact[]) => LifeFact[],
): Promise<boolean> {
  return changeLifeProfile(db, leadId, '[Pamięć klienta] zapis nieudany:', ({ facts }) => ({
    'lifeProfile.facts': change(facts ?? []),
    'lifeProfile.updatedAt': nowIso(),
  }))
}

export function onOpportunityAction(
  db: Database,
  leadId: string,
  opportunity: OpportunityKey,
  decision: OpportunityDecision['status'],
): Promise<boolean> {
  return changeLifeProfile(db, leadId, '[Pamięć klienta] zapis decyzji nieudany:', ({ opportunities }) => ({
    'lifeProfile.opportunities': applyOpportunityDecision(opportunities, opportunity, decision),
  }))
}

async function changeLifeProfile(
  db: Database,
  leadId: string,
  failureTag: string,
  changesFor: (profile: LifeProfile) => object,
): Promise<boolean> {
  try {
    return await runTransaction(db, async (tx) => {
      const lead = await tx.find<LeadFields>(leadPath(leadId))
      if (lead) tx.update(leadPath(leadId), changesFor(lead.lifeProfile ?? {}))
      return lead !== null
    })
  } catch (error) {
    console.error(failureTag, error)
    return false
  }
}
