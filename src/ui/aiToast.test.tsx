import { act, renderHook } from '@testing-library/react'
import { expect, test } from 'vitest'
import { closeStayingToast, setAiToast, showStayingToast, useAiToasts } from './aiToast'

test('a toast shows from anywhere, and the next person to sign in does not see it', () => {
  const { result, unmount } = renderHook(useAiToasts)
  act(() => setAiToast('Zapisano klienta Jan Sobol'))
  const first = result.current.passing
  expect(first).toEqual({ message: 'Zapisano klienta Jan Sobol' })
  act(() => setAiToast('Zapisano klienta Jan Sobol'))
  expect(result.current.passing).not.toBe(first)
  unmount()
  expect(renderHook(useAiToasts).result.current.passing).toBeNull()
})

test('a report stays beside the toasts that come and go, until it is closed', () => {
  const staying = { message: 'Pominięto 2 wiersze', stays: true }
  const { result } = renderHook(useAiToasts)
  for (const toast of [staying, 'Usunięto przykłady', null]) act(() => setAiToast(toast))
  expect(result.current).toEqual({ passing: null, staying })
  act(closeStayingToast)
  expect(result.current.staying).toBeNull()
})

test('a report that ends by itself takes no other away', () => {
  const { result } = renderHook(useAiToasts)
  const next = { message: 'Odrzucono zmianę', stays: true }
  act(() => {
    const end = showStayingToast({ message: 'Zapisano w innym oknie' })
    setAiToast(next)
    end()
  })
  expect(result.current.staying).toEqual(next)
})
