import { addDaysIso, calendarAddMonths } from '@/core/time/days'
import { warsawToday } from '@/core/time/today'

export const okresyRaportuApk = [
  { value: 'wlaczenie', labelKey: 'sek.Apk.okresOdWlaczenia' },
  { value: 'miesiac', labelKey: 'sek.Apk.okresTenMiesiac' },
  { value: 'poprzedni', labelKey: 'sek.Apk.okresPoprzedniMiesiac' },
  { value: 'kwartal', labelKey: 'sek.Apk.okresOstatnie3Miesiace' },
] as const

export type OkresRaportuApk = (typeof okresyRaportuApk)[number]['value']

/** Days of sale, both ends included. Empty ends set no bound. */
export function zakresOkresuApk(period: OkresRaportuApk, now = new Date()): { od: string; do: string } {
  const today = warsawToday(now)
  const monthStart = `${today.slice(0, 7)}-01`
  if (period === 'miesiac') return { od: monthStart, do: today }
  if (period === 'poprzedni') return { od: calendarAddMonths(monthStart, -1), do: addDaysIso(monthStart, -1) }
  if (period === 'kwartal') return { od: calendarAddMonths(monthStart, -2), do: today }
  return { od: '', do: '' }
}
