import { useEffect, useRef } from 'react'
import { localNoon } from '@/core/time/days'
import { localDateKey } from '@/core/time/today'
import type { RootState } from '../state/useRootState'

/** A page may stay open for days: a calendar that stands on today goes on to the new one. */
export function useFollowToday({ setCurrentDate }: Pick<RootState, 'setCurrentDate'>, now: Date): void {
  const today = localDateKey(now)
  const known = useRef(today)
  // Not while drawing: React drops such a change where a click before it has changed nothing.
  useEffect(() => {
    const yesterday = known.current
    if (yesterday === today) return
    known.current = today
    setCurrentDate((date) => (localDateKey(date) === yesterday ? localNoon(today) : date))
  }, [today, setCurrentDate])
}
