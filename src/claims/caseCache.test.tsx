import { act, renderHook, waitFor } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { readList } from '@/platform/database'
import { odswiezSprawyLeada, useSprawyLeada } from './caseCache'
import type { Sprawa } from './caseServices'

vi.mock('@/platform/database', () => ({ readList: vi.fn(), where: vi.fn() }))

const ctx = { db: {} as never, user: { uid: 'agent', email: '' }, orgId: 'biuro', orgIdKonta: 'biuro' }
const claimsOf = (id: string) => renderHook(() => useSprawyLeada(ctx, { id }, true)).result

const summaryOf = (liczba: number) => ({ liczba, otwarte: liczba, terminy: [], ostatniaWyplata: '' })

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
  await act(() => odswiezSprawyLeada('other', { id: 'filed on the road' } as Sprawa))
  expect(other.current).toMatchObject({ sprawy: [{ id: 'filed on the road' }], hasFailed: true })
})

test('a claim that somebody else has filed comes with the client’s record, also beside an older copy of it', async () => {
  vi.mocked(readList).mockReset().mockResolvedValue([])
  const useClaims = (liczba: number) => useSprawyLeada(ctx, { id: 'filed', szkodySkrot: summaryOf(liczba) }, true)
  const card = renderHook(useClaims, { initialProps: 0 })
  const older = renderHook(useClaims, { initialProps: 0 })
  await waitFor(() => expect(card.result.current.sprawy).toEqual([]))

  vi.mocked(readList).mockResolvedValue([{ id: 'c' }])
  card.rerender(1)
  await waitFor(() => expect(older.result.current.sprawy).toMatchObject([{ id: 'c' }]))
  card.rerender(1)
  older.rerender(0)
  expect(readList).toHaveBeenCalledTimes(2)
})
