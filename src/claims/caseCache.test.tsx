import { act, renderHook, waitFor } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { readList } from '@/platform/database'
import { odswiezSprawyLeada, useSprawyLeada } from './caseCache'

vi.mock('@/platform/database', () => ({ readList: vi.fn(), where: vi.fn() }))

const ctx = { db: {} as never, user: { uid: 'agent', email: '' }, orgId: 'biuro', orgIdKonta: 'biuro' }
const claimsOf = (leadId: string) => renderHook(() => useSprawyLeada(ctx, leadId, true)).result

test('screens share one reading; a failed one is no empty list, and what was read before stays', async () => {
  vi.mocked(readList).mockResolvedValue([{ id: 'c' }])
  const [policy, person] = [claimsOf('lead'), claimsOf('lead')]
  await waitFor(() => expect(person.current.sprawy).toMatchObject([{ id: 'c' }]))
  expect(policy.current).toBe(person.current)
  expect(readList).toHaveBeenCalledOnce()

  vi.mocked(readList).mockRejectedValue(new Error('unavailable'))
  await act(() => odswiezSprawyLeada('lead'))
  await waitFor(() => expect(policy.current).toMatchObject({ sprawy: [{ id: 'c' }], hasFailed: true }))
  const other = claimsOf('other')
  await waitFor(() => expect(other.current).toEqual({ sprawy: null, hasFailed: true }))
})
