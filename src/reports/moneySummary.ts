// The premiums behind the home screen's funnel.
import { msPerDay } from '@/core/time/days'
import { statusSprzedana } from '@/core/leads/leadVocabulary'
import type { Lead } from '@/core/records/lead'
import { annualValue, dataSprzedazy } from '@/core/leads/sale'

export interface MoneySummary {
  pendingTotal: number
  countPending: number
  soldTotal: number
  countSold: number
  processingTotal: number
  countProcessing: number
}

const openStatuses = new Set<string | undefined>(['W obsłudze', 'Kontakt', 'Umówiony', 'Nowy', 'NIESTANDARDOWY'])
const longestProcessingMs = 30 * msPerDay

function groupOf(lead: Lead, now: Date): 'pending' | 'sold' | 'processing' | null {
  if (lead.deleted) return null
  if (lead.status !== statusSprzedana) return openStatuses.has(lead.status) ? 'pending' : null

  const policyStatus = lead.activePolicy?.policyStatus || 'active'
  const soldOn = dataSprzedazy(lead)
  if (policyStatus === 'active') {
    return soldOn.getFullYear() === now.getFullYear() && soldOn.getMonth() === now.getMonth() ? 'sold' : null
  }
  return policyStatus !== 'resignation' && now.getTime() - soldOn.getTime() <= longestProcessingMs ? 'processing' : null
}

export function computeMoneySummary(
  { currentLeads }: { currentLeads: readonly Lead[] },
  now = new Date(),
): MoneySummary {
  const totals = { pending: 0, sold: 0, processing: 0 }
  const counts = { ...totals }
  for (const lead of currentLeads) {
    const group = groupOf(lead, now)
    if (!group) continue
    totals[group] += annualValue(lead)
    counts[group]++
  }
  return {
    pendingTotal: totals.pending,
    countPending: counts.pending,
    soldTotal: totals.sold,
    countSold: counts.sold,
    processingTotal: totals.processing,
    countProcessing: counts.processing,
  }
}

/** In whole per cent. */
export function conversionRateOf({ soldTotal, pendingTotal }: MoneySummary): number {
  return Math.round((soldTotal * 100) / (pendingTotal + soldTotal || 1))
}
