import { leadPath } from '@/core/database/paths'
import { appendPolicy, isInPortfolio } from '@/core/policies/policies'
import type { PolisaZPanelu } from '@/core/records/clientPanel'
import type { LeadFields } from '@/core/records/lead'
import type { PaymentFrequency, Policy } from '@/core/records/policy'
import { translate } from '@/core/texts/text'
import { nowIso } from '@/core/time/today'
import { type Database, runTransaction } from '@/platform/database'
import { callPanelKlientaAgent } from '../callServer'

function policyFrom(given: PolisaZPanelu): Policy {
  return {
    insurer: given.towarzystwo ?? '',
    product: given.produkt ?? '',
    number: given.numer ?? '',
    policyCategory: given.rodzaj || 'other',
    startDate: given.od ?? '',
    endDate: given.do ?? '',
    premium: given.skladka ?? '',
    paymentFrequency: (given.czestotliwosc || 'annual') as PaymentFrequency,
    sumInsured: String(given.suma ?? ''),
    members: [],
    documents: [],
    notes: translate('panelKlienta.zKlientaNotatka'),
    policyStatus: 'active',
    lastReview: nowIso(),
    zPaneluKlienta: true,
    idZPanelu: given.id,
  }
}

/**
 * Pressed twice it adds the policy once. The current policy stays: one bought elsewhere is not the agent's sale. Tells
 * whether the client is in the portfolio; else only his card shows the policy.
 */
export async function moveClientPolicyToPortfolio(
  db: Database,
  leadId: string,
  given: PolisaZPanelu,
): Promise<boolean> {
  const isShown = await runTransaction(db, async (tx) => {
    const lead = await tx.read<LeadFields>(leadPath(leadId))
    if (lead.policies?.some(({ idZPanelu }) => idZPanelu === given.id)) return isInPortfolio(lead)
    tx.update(leadPath(leadId), { policies: appendPolicy(lead, policyFrom(given)).policies })
    return isInPortfolio(lead)
  })
  await callPanelKlientaAgent({ akcja: 'polisaPrzeniesiona', leadId, id: given.id })
  return isShown
}
