import { leadPath } from '@/core/database/paths'
import { newId } from '@/core/database/ids'
import { appendPolicy, clientPolicies, isInPortfolio, newMember, replacePolicy } from '@/core/policies/policies'
import { findTypedPolicy, withLacking } from '@/core/policies/policyLikeness'
import type { PolisaZPanelu, StanPaneluKlienta } from '@/core/records/clientPanel'
import type { LeadFields } from '@/core/records/lead'
import type { PaymentFrequency, Policy } from '@/core/records/policy'
import { translate } from '@/core/texts/text'
import { UserError } from '@/core/texts/userError'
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
    members: (given.osoby ?? []).map((name) => ({ ...newMember(name, '?'), id: newId() })),
    documents: [],
    notes: translate('panelKlienta.zKlientaNotatka'),
    policyStatus: 'active',
    lastReview: nowIso(),
    isPricedByHead: false,
    zPaneluKlienta: true,
    idZPanelu: given.id,
  }
}

/** He may have told of one that he has bought here, which then gets only what it lacks. */
function withTold(lead: LeadFields, told: Policy): Pick<LeadFields, 'policies' | 'activePolicy'> {
  const policies = clientPolicies(lead)
  const known = findTypedPolicy(policies, told)
  if (!known) return { policies: appendPolicy(lead, told).policies }
  const { zPaneluKlienta: _, notes: _told, ...lacking } = told
  return replacePolicy(lead, policies.indexOf(known), withLacking(known, lacking))
}

/**
 * As the client tells it now: he may have corrected it since the card was opened. Pressed twice it adds the policy once.
 * The current policy stays: one bought elsewhere is not the agent's sale. Tells whether the client is in the portfolio;
 * else only his card shows the policy.
 */
export async function moveClientPolicyToPortfolio(db: Database, leadId: string, id: string): Promise<boolean> {
  const { polisyWlasne = [] } = await callPanelKlientaAgent<StanPaneluKlienta>({ akcja: 'stan', leadId })
  const told = polisyWlasne.find((policy) => policy.id === id)
  const isShown = await runTransaction(db, async (tx) => {
    const lead = await tx.read<LeadFields>(leadPath(leadId))
    if (lead.policies?.some(({ idZPanelu }) => idZPanelu === id)) return isInPortfolio(lead)
    if (!told) throw new UserError(translate('panelKlienta.polisaWycofana'))
    tx.update(leadPath(leadId), withTold(lead, policyFrom(told)))
    return isInPortfolio(lead)
  })
  await callPanelKlientaAgent({ akcja: 'polisaPrzeniesiona', leadId, id })
  return isShown
}
