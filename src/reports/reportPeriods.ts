import { poczatekDnia, poczatekTygodnia, zakresMiesiaca } from '@/core/time/periods'
import type { Moment } from '@/core/time/readTimes'
import { addLocalDays } from '@/core/time/today'
import { sameDays } from './team/periods'

export const reportPeriods = ['this_month', 'last_month', 'this_week'] as const

export type ReportPeriod = (typeof reportPeriods)[number]

export interface Span {
  od: number
  do: number
}

/** The period, and the one before it for comparison: of a period that goes on, up to the same day. */
export function spansOf(period: ReportPeriod, now: Moment = Date.now()): { current: Span; previous: Span } {
  const thisMonth = zakresMiesiaca(now)
  const lastMonth = zakresMiesiaca(now, -1)
  switch (period) {
    case 'this_month':
      return { current: { od: thisMonth.od, do: Number(now) }, previous: sameDays(lastMonth, Number(now)) }
    case 'last_month':
      return { current: lastMonth, previous: zakresMiesiaca(now, -2) }
    case 'this_week': {
      const monday = poczatekTygodnia(now)
      const previous = { od: addLocalDays(monday, -7).getTime(), do: addLocalDays(poczatekDnia(now), -6).getTime() - 1 }
      return { current: { od: monday, do: Number(now) }, previous }
    }
  }
}
