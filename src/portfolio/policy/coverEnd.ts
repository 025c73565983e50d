// The last day of a cover, reckoned on calendar days. Empty when the first day is none.
import { endOfCover } from '@/core/policies/policies'
import { getPeriodPresets, type PeriodPreset } from '@/core/policies/policyCategories'
import type { Policy } from '@/core/records/policy'
import { addDaysIso } from '@/core/time/days'
import { birthDay, normalizeDateInput } from '@/core/time/readTimes'

export function endAfter(startDate: string, preset: PeriodPreset): string {
  return 'days' in preset ? addDaysIso(startDate, preset.days - 1) : endOfCover(startDate, preset.years)
}

/** The birthday itself, where the sale window stops on the day before. */
export function endAtAge(birthdate: string, age: number): string {
  return addDaysIso(endOfCover(birthDay(birthdate), age), 1)
}

/** Whoever corrects the first day means as long a cover as before, unless the last day already fits the new one. */
export function endMovedAlong({ startDate = '', endDate = '', policyCategory }: Policy, newStart: string): string {
  const { presets } = getPeriodPresets(policyCategory)
  const periodFrom = (start: string) => presets.find((preset) => endAfter(start, preset) === endDate)
  const period = endDate && !periodFrom(newStart) && periodFrom(startDate)
  return (period && endAfter(newStart, period)) || endDate
}

export function endsBeforeStart({ startDate, endDate }: Policy): boolean {
  const end = normalizeDateInput(endDate)
  return end !== '' && end < normalizeDateInput(startDate)
}
