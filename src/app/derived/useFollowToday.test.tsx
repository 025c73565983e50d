import { act, renderHook } from '@testing-library/react'
import { useState } from 'react'
import { flushSync } from 'react-dom'
import { expect, test } from 'vitest'
import { addLocalDays, localDateKey } from '@/core/time/today'
import { useCalendarState } from '../state/useCalendarState'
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

test('a calendar goes on to the new day also when its last click has changed nothing', () => {
  const { result } = renderHook(() => {
    const state = useCalendarState()
    const [now, setNow] = useState(() => new Date())
    useFollowToday(state, now)
    return { ...state, setNow }
  })
  const { setCalendarMode, setNow, currentDate } = result.current
  for (let click = 0; click < 2; click++) act(() => flushSync(() => setCalendarMode('week')))
  const tomorrow = addLocalDays(currentDate, 1)
  act(() => setNow(tomorrow))
  expect(localDateKey(result.current.currentDate)).toBe(localDateKey(tomorrow))
})
