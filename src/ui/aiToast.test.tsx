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
