import { useState } from 'react'
import { localNoon } from '@/core/time/days'
import { localDateKey } from '@/core/time/today'
import type { RootState } from '../state/useRootState'

/** A page may stay open for days: a calendar that stands on today goes on to the new one. */
export function useFollowToday(
  { currentDate, setCurrentDate }: Pick<RootState, 'currentDate' | 'setCurrentDate'>,
  now: Date,
): void {
  const today = localDateKey(now)
  const [known, setKnown] = useState(today)
  if (known === today) return
  setKnown(today)
  if (localDateKey(currentDate) === known) setCurrentDate(localNoon(today))
}
