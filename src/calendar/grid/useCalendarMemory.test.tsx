/*
 * Checks that a chosen calendar mode survives both a hidden screen and a full remount.
 */
import { act, render } from '@testing-library/react'
import { Activity, useState } from 'react'
import { beforeEach, expect, test } from 'vitest'
import type { CalendarMode } from '@/core/records/calendar'
import { useRememberedMode } from './useCalendarMemory'

beforeEach(() => localStorage.clear())

test('the chosen mode outlasts a look at a client, and the next visit begins with it', () => {
  let mode: CalendarMode | undefined
  let choose: (next: CalendarMode) => void = () => {}
  function Calendar() {
    const [chosen, setChosen] = useState<CalendarMode>('week')
    useRememberedMode(chosen, setChosen)
    mode = chosen
    choose = setChosen
    return null
  }
  const visit = (state: 'visible' | 'hidden') => (
    <Activity mode={state}>
      <Calendar />
    </Activity>
  )

  const first = render(visit('visible'))
  act(() => choose('month'))
  // Hiding an `Activity` cleans up its effects and showing it runs them again, while state and
  // refs stay. Without the `hasStarted` guard the start mode 'week' would now replace 'month'.
  first.rerender(visit('hidden'))
  first.rerender(visit('visible'))
  expect(mode).toBe('month')
  // Unmounting discards the state, so from here 'month' can come only from storage.
  first.unmount()
  render(visit('visible'))
  expect(mode).toBe('month')
})
