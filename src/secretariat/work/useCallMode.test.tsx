import { act, renderHook } from '@testing-library/react'
import { expect, test } from 'vitest'
import type { AppointmentItem } from '../workQueue'
import type { QueueLists } from './queueLists'
import { useCallMode } from './useCallMode'

const listsWith = (...ids: string[]) =>
  ({ toCall: ids.map((id) => ({ id }) as AppointmentItem), renewals: [], newLeads: [] }) as unknown as QueueLists

test('the walk ends by itself when others have confirmed the rest, and who was passed over comes back', () => {
  const { result, rerender } = renderHook(useCallMode, { initialProps: listsWith('a', 'b', 'c') })
  act(() => result.current.start())
  act(() => result.current.next())
  expect(result.current).toMatchObject({ current: { id: 'b' }, position: 2, total: 3 })

  rerender(listsWith('a'))
  expect(result.current.current).toBeNull()
  rerender(listsWith('a', 'd'))
  expect(result.current.current).toBeNull()
  act(() => result.current.start())
  expect(result.current).toMatchObject({ current: { id: 'a' }, position: 1, total: 2 })
})
