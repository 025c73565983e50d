import { act, renderHook } from '@testing-library/react'
import { expect, test } from 'vitest'
import { setAiToast, useAiToast } from './aiToast'

test('a toast shows from anywhere, and the next person to sign in does not see it', () => {
  const { result, unmount } = renderHook(useAiToast)
  act(() => setAiToast('Zapisano klienta Jan Sobol'))
  expect(result.current).toBe('Zapisano klienta Jan Sobol')
  unmount()
  expect(renderHook(useAiToast).result.current).toBeNull()
})

test('a toast that stays comes back from under the others until it is closed', () => {
  const report = { message: 'Pominięto 2 wiersze', stays: true }
  const { result } = renderHook(useAiToast)
  const shown = [report, 'Usunięto przykłady', null, null].map((toast) => {
    act(() => setAiToast(toast))
    return result.current
  })
  expect(shown).toEqual([report, 'Usunięto przykłady', report, null])
})
