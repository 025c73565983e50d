/*
 * Checks when `useMarkSeen` writes: the page has to be visible and unlocked, and the request not
 * yet seen. The write itself is mocked, so its calls are what is counted.
 */
import { act, renderHook } from '@testing-library/react'
import { afterEach, expect, test, vi } from 'vitest'
import type { Stored } from '@/core/database/documents'
import type { SecretariatRequest } from '@/core/records/secretariat'
import { markRequestSeen } from './requests'
import { useMarkSeen } from './useMarkSeen'

// The mock has to return a promise, because the hook calls `catch` on the result.
vi.mock('./requests', () => ({ markRequestSeen: vi.fn(() => Promise.resolve()) }))
afterEach(() => vi.restoreAllMocks())

const requests = [
  { id: 'new', seenAt: null },
  { id: 'known', seenAt: '2026-03-02' },
] as Stored<SecretariatRequest>[]

test('a request counts as seen only once somebody can see it', () => {
  const hidden = vi.spyOn(document, 'hidden', 'get').mockReturnValue(true)
  const { rerender } = renderHook(({ isUnlocked }) => useMarkSeen(requests, isUnlocked), {
    initialProps: { isUnlocked: false },
  })
  // Unlocking alone is not enough while the tab is hidden.
  rerender({ isUnlocked: true })
  expect(markRequestSeen).not.toHaveBeenCalled()

  hidden.mockReturnValue(false)
  act(() => void document.dispatchEvent(new Event('visibilitychange')))
  // 'known' already has a `seenAt`, so only 'new' is written.
  expect(vi.mocked(markRequestSeen).mock.calls.map(([, id]) => id)).toEqual(['new'])
})
