import { monthStart } from '@/core/time/periods'
import type { Opportunity } from '@/core/leads/opportunities'
import type { OpportunityDecision } from '@/core/records/lifeProfile'
import { intlLocale, translate, withColon } from '@/core/texts/text'

export function monthLabel(date: Date): string {
  return date.toLocaleDateString(intlLocale(), { month: 'long', year: 'numeric' })
}

export function factCaption({ text, when }: { text: string; when: string }): string {
  return when ? `${text} · ${monthLabel(monthStart(when))}` : text
}

export const decisionKeys: readonly [OpportunityDecision['status'], string][] = [
  ['done', 'lifeProfile.oppDone'],
  ['snoozed', 'lifeProfile.oppLater'],
  ['never', 'lifeProfile.oppNever'],
]

/** What stands beside "Cofnij" once it was decided. */
export function decisionCaption({ who }: Opportunity, decision: OpportunityDecision['status']): string {
  const label = translate(new Map(decisionKeys).get(decision)!)
  return who ? `${withColon(label)} ${who}` : label
}
