// The last day of a cover, reckoned on calendar days. Empty when the first day is none.
import { endOfCover } from '@/core/policies/policies'
import type { PeriodPreset } from '@/core/policies/policyCategories'
import { addDaysIso } from '@/core/time/days'

export function endAfter(startDate: string, preset: PeriodPreset): string {
  return 'days' in preset ? addDaysIso(startDate, preset.days - 1) : endOfCover(startDate, preset.years)
}

/** The birthday itself, where the sale window stops on the day before. */
export function endAtAge(birthdate: string, age: number): string {
  return addDaysIso(endOfCover(birthdate, age), 1)
}
