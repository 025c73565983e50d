import { renderHook } from '@testing-library/react'
import { expect, test } from 'vitest'
import { localDateKey } from '@/core/time/today'
import { useValues } from '../state/useValues'
import { useFollowToday } from './useFollowToday'

test.each([
  ['goes on to Monday when it stood on today', '2026-03-06', '2026-03-09'],
  ['stays where the person has gone', '2026-04-20', '2026-04-20'],
])('a calendar that is left open over the weekend %s', (_name, day, afterwards) => {
  const { result, rerender } = renderHook(
    (now: string) => {
      const state = useValues({ currentDate: new Date(`${day}T10:00`) })
      useFollowToday(state, new Date(now))
      return localDateKey(state.currentDate)
    },
    { initialProps: '2026-03-06T17:00' },
  )
  expect(result.current).toBe(day)
  rerender('2026-03-09T08:00')
  expect(result.current).toBe(afterwards)
})
