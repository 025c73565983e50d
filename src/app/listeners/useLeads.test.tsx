import { act, renderHook } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import type { LeadViewer } from '@/core/leads/leadAccess'
import { useLeads } from './useLeads'
import { noLeadsYet, watchLeads } from './watchLeads'

vi.mock('./watchLeads', async (original) => ({ ...(await original()), watchLeads: vi.fn(() => () => {}) }))

test('a list is that of the former viewer until the clients of a newly served adviser have come', () => {
  const assistant: LeadViewer = {
    uid: 'ewa',
    email: 'ewa@x.pl',
    orgId: 'biuro',
    widziCaleBiuro: false,
    servedBossUids: [],
  }
  const deliver = () => act(() => vi.mocked(watchLeads).mock.lastCall?.[2]({ ...noLeadsYet, isLoaded: true }))
  const { result, rerender } = renderHook((viewer: LeadViewer) => useLeads(viewer, false), { initialProps: assistant })
  deliver()
  expect(result.current).toMatchObject({ isLoaded: true, isOfFormer: false })

  rerender({ ...assistant, servedBossUids: ['joanna'] })
  expect(result.current).toMatchObject({ isLoaded: true, isOfFormer: true })
  deliver()
  expect(result.current.isOfFormer).toBe(false)
})
