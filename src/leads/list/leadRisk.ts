// Leads that are about to slip away: silent for too long, or without a next step.
import { lastContactTime, wholeDaysSince } from '@/core/leads/leadHistory'
import { hasNextStep } from '@/core/leads/leadMeetings'
import { statusSprzedana } from '@/core/leads/leadVocabulary'
import { readMoney } from '@/core/amounts/readAmounts'
import type { Lead } from '@/core/records/lead'
import { type Translate, translate } from '@/core/texts/text'

export interface RiskFlag {
  id: 'no_contact' | 'no_next_step'
  priority: number
  level: 'critical' | 'warning'
  icon: string
  label: string
  detail: string
}

export const riskExemptStatuses: readonly string[] = ['Transakcja zamknięta', statusSprzedana, 'Niezainteresowany']

const silenceDays = 7
const criticalSilenceDays = 14
const highValueAmount = 10_000

export function daysSinceLastContact(lead: Pick<Lead, 'history' | 'lastContactAt'>, now = new Date()): number | null {
  return wholeDaysSince(lastContactTime(lead), now)
}

export function getLeadRiskFlags(
  lead: Partial<Lead> | null | undefined,
  t: Translate = translate,
  now = new Date(),
): RiskFlag[] {
  if (!lead || lead.deleted || riskExemptStatuses.includes(lead.status ?? '') || hasNextStep(lead, now)) return []
  const flags: RiskFlag[] = []
  const days = daysSinceLastContact(lead, now) ?? 0
  if (days > silenceDays) flags.push(silenceFlag(days, (readMoney(lead.amount) ?? 0) >= highValueAmount, t))
  if ((lead.status || 'Nowy') !== 'Nowy') {
    flags.push({
      id: 'no_next_step',
      priority: 2,
      level: 'warning',
      icon: '🎯',
      label: t('risk.noNextStep'),
      detail: t('risk.noNextStepDetail'),
    })
  }
  return sortRiskFlags(flags)
}

function silenceFlag(days: number, isHighValue: boolean, t: Translate): RiskFlag {
  return {
    id: 'no_contact',
    priority: 3,
    level: days > criticalSilenceDays || isHighValue ? 'critical' : 'warning',
    icon: isHighValue ? '💰' : '🔇',
    label: t('risk.silentDays', { days }),
    detail: t('risk.silentDaysDetail', { days }),
  }
}

/** Sorts the list in place, the most pressing first. */
export function sortRiskFlags<F extends { priority?: number; level?: string }>(flags: F[]): F[] {
  const critical = (flag: F) => Number(flag.level === 'critical')
  return flags.sort((a, b) => (b.priority ?? 0) - (a.priority ?? 0) || critical(b) - critical(a))
}
