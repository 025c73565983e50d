// Premium goals as a manager types them.
import { readMoney } from '@/core/readAmounts'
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
  /** By the person's uid; null where a goal is to be removed. */
  agenci: Record<string, number | null>
  biuro?: number | null
}

/** What the fields ask to be saved. An emptied one takes its goal away; null when any of them is unreadable. */
export function changedGoals(
  people: readonly { uid: string; text: string }[],
  officeText: string,
  saved: MonthGoals,
): GoalChanges | null {
  const agenci: Record<string, number | null> = {}
  for (const { uid, text } of people) {
    const goal = odczytajCel(text)
    if (goal === undefined) return null
    if (goal !== null || uid in saved.agenci) agenci[uid] = goal
  }
  const biuro = odczytajCel(officeText)
  if (biuro === undefined) return null
  return biuro === null && saved.biuro === null ? { agenci } : { agenci, biuro }
}
