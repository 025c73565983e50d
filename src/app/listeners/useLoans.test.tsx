import { renderHook } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { nowIso } from '@/core/time/today'
import { useLoans } from './useLoans'

const { records } = vi.hoisted(() => ({ records: [] as object[] }))
vi.mock('@/ui/useLive', () => ({ useList: () => ({ records }) }))

test('loans that end on the same day are announced together, and once', () => {
  const expiresAt = nowIso(Date.now() + 3_600_000)
  for (const leadName of ['Anna Lis', 'Jan Sobol']) {
    records.push({ id: leadName, leadName, status: 'active', expiresAt })
  }
  const setAiToast = vi.fn()
  for (let start = 0; start < 2; start++) renderHook(() => useLoans('helper', setAiToast)).unmount()
  expect(setAiToast.mock.calls).toEqual([[expect.stringMatching(/Anna Lis.*\n.*Jan Sobol/)]])
})
