// The rules of the funnel board.
import { shortMoney } from '@/core/amounts/formatAmounts'
import { isCountedClient, statusSprzedana } from '@/core/leads/leadVocabulary'
import { annualValue, hasAnnualAmount } from '@/core/leads/sale'
import { paidPolicies } from '@/core/policies/paidPolicies'
import { boughtPolicies } from '@/core/policies/sales'
import { readMoney } from '@/core/amounts/readAmounts'
import type { LoadedLead } from '@/core/records/lead'
import type { Translate } from '@/core/texts/text'

/** The columns, from left to right, each with the colour of its upper edge. */
export const funnelStages: readonly { status: string; edge: string }[] = [
  { status: 'Nowy', edge: 'border-t-handling-dot' },
  { status: 'W obsłudze', edge: 'border-t-met-dot' },
  { status: 'Kontakt', edge: 'border-t-warning' },
  { status: 'Umówiony', edge: 'border-t-meeting-dot' },
  { status: 'Spotkanie odbyte', edge: 'border-t-custom-dot' },
  { status: statusSprzedana, edge: 'border-t-sold-dot' },
]

/** A year's premiums. */
export function forecastOf(leads: readonly LoadedLead[]): number {
  return leads.filter(isCountedClient).reduce((sum, lead) => sum + yearlyValue(lead), 0)
}

/** What a buyer pays for his policies from here, else what was talked about. */
export function yearlyValue(lead: LoadedLead): number {
  if (lead.status !== statusSprzedana || boughtPolicies(lead).length === 0) return annualValue(lead)
  return paidPolicies(lead).reduce((sum, { premium }) => sum + premium, 0)
}

export type FunnelColumn = ReturnType<typeof columnsOf>[number]

export function columnsOf(leads: readonly LoadedLead[]) {
  return funnelStages.map((stage) => {
    const own = leads.filter(({ status }) => status === stage.status)
    return { ...stage, leads: own, total: forecastOf(own) }
  })
}

export function amountText(amount: number, t: Translate): string {
  return shortMoney(amount, t('dashboard.currency'))
}

/** Cards hold monthly and yearly premiums side by side, and the sums are yearly. Empty without a premium. */
export function premiumText(lead: LoadedLead, t: Translate): string {
  const amount = lead.status === statusSprzedana ? yearlyValue(lead) : (readMoney(lead.amount) ?? 0)
  return amount > 0
    ? t(hasAnnualAmount(lead) ? 'kanban.perYear' : 'kanban.perMonth', { amount: amountText(amount, t) })
    : ''
}

/** A manager's masked copy holds placeholders, which nobody can call or write to. */
export function contactWays({ phone, email, isMaskedByRodo }: LoadedLead) {
  return { canCall: !!phone && !isMaskedByRodo, canMail: !!email && !isMaskedByRodo }
}

export interface BoardActions {
  /** Tells whether it was stored. */
  updateLeadStatus: (leadId: string, status: string) => Promise<boolean>
  handleInitiateCall: (lead: LoadedLead) => unknown
  handleInitiateSms: (lead: LoadedLead) => unknown
  openInList: (leadId: string) => unknown
  refreshLeadCache: (leadId: string) => unknown
  /** Missing for an assistant who may not change a client's data. */
  openLeadEdit?: (leadId: string) => unknown
}
