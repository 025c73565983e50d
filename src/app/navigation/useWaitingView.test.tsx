import { renderHook } from '@testing-library/react'
import { afterEach, expect, test, vi } from 'vitest'
import type { Root } from '../root'
import { useWaitingView } from './useWaitingView'

afterEach(() => void vi.useRealTimers())

const anna = { bossUid: 'anna', scope: { clients: true, calendar: true } }
const root = {
  openedFrom: 'secretariat',
  visit: 0,
  user: { orgId: 'biuro' },
  currentUserRole: 'Doradca',
  myAssistantDelegations: [anna],
} as unknown as Root

test.each<[string, object]>([
  ['access', { myAssistantDelegations: [] }],
  ['part of it', { myAssistantDelegations: [{ ...anna, scope: { calendar: true } }] }],
  ['a role', { currentUserRole: 'Asystent' }],
  ['an office', { user: { orgId: 'inne' } }],
])('a view waits until %s is lost, and the next one waits again', (_what, change) => {
  const { result, rerender } = renderHook(useWaitingView, { initialProps: root })
  rerender({ ...root, myAssistantDelegations: [{ ...anna }] } as Root)
  expect(result.current).toBe('secretariat')
  rerender({ ...root, ...change })
  expect(result.current).toBeNull()
  rerender({ ...root, ...change, openedFrom: 'tasks' })
  expect(result.current).toBe('tasks')
})

test('over midnight no view waits', () => {
  vi.useFakeTimers({ now: new Date(2026, 4, 5, 23, 50) })
  const { result, rerender } = renderHook(useWaitingView, { initialProps: root })
  vi.setSystemTime(new Date(2026, 4, 6, 0, 1))
  document.dispatchEvent(new Event('visibilitychange'))
  rerender({ ...root })
  expect(result.current).toBeNull()
})
