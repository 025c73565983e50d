import { act, renderHook } from '@testing-library/react'
import { expect, test } from 'vitest'
import { useShownDay } from './useShownDay'

test('a screen that stands on today goes on to the new day, and one that was turned elsewhere stays there', () => {
  const { result, rerender } = renderHook(useShownDay, { initialProps: '2026-12-31' })
  const shown = () => result.current[0]
  const turnTo = (day: string) => act(() => result.current[1](day))
  rerender('2027-01-01')
  expect(shown()).toBe('2027-01-01')
  turnTo('2026-12-24')
  rerender('2027-01-02')
  expect(shown()).toBe('2026-12-24')
  turnTo('2027-01-02')
  rerender('2027-01-03')
  expect(shown()).toBe('2027-01-03')
})
