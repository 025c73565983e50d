// Premium goals as a manager types them.
import { readMoney } from '@/core/amounts/readAmounts'
import type { MonthGoals } from '@/reports/goals/goalsByMonth'

/** What a typed goal means: null for none, undefined for a text that is no amount. */
export function odczytajCel(text: string): number | null | undefined {
  if (!text.trim()) return null
  const goal = readMoney(text)
  return goal === null || goal < 0 ? undefined : Math.round(goal)
}

/** The mean premium of three full months. */
export function threeMonthMean(trend: readonly number[], isCurrentMonth: boolean): number {
  const months = isCurrentMonth ? trend.slice(8, 11) : trend.slice(9, 12)
  return months.reduce((sum, premium) => sum + premium, 0) / 3
}

interface GoalChanges {
  /** By the person's uid. */
  agenci: Record<string, number>
  biuro?: number | null
}

/**
 * Where the fields differ from what is stored; null when any of them is unreadable. An emptied one stores 0. A goal that
 * somebody has set for himself is written as it stands: approved, it is no longer his to change.
 */
export function changedGoals(
  people: readonly { uid: string; text: string; podpowiedzCelu: number | null }[],
  officeText: string,
  saved: MonthGoals,
): GoalChanges | null {
  const agenci: Record<string, number> = {}
  for (const { uid, text, podpowiedzCelu } of people) {
    const goal = odczytajCel(text)
    if (goal === undefined) return null
    // Without a record he would be offered the hint again.
    const stored = saved.agenci[uid] ?? (podpowiedzCelu === null ? 0 : undefined)
    if ((goal ?? 0) !== stored || (goal && saved.wlasne.includes(uid))) agenci[uid] = goal ?? 0
  }
  const biuro = odczytajCel(officeText)
  if (biuro === undefined) return null
  return biuro === saved.biuro ? { agenci } : { agenci, biuro }
}
