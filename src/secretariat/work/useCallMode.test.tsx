/*
 * Follows a walk through the call list as the data under it changes. `walk` renders the hook, and
 * `rerender` plays the part of new lists or calls arriving from elsewhere, while `act` stands for
 * the assistant's own clicks. The tests cover staying with a client, moving on after a call,
 * meeting each client once, and looking at another view on the way.
 */
import { act, renderHook } from '@testing-library/react'
import { expect, test } from 'vitest'
import type { CallEvent } from '@/core/records/lead'
import type { AppointmentItem, RenewalItem } from '../workQueue'
import type { QueueLists } from './queueLists'
import { useCallMode } from './useCallMode'

/**
 * Each id serves as `leadId` too, so every entry is a different client unless a test builds its
 * own.
 */
const listsWith = (...ids: string[]) =>
  ({
    toCall: ids.map((id) => ({ id, leadId: id, bossEmail: '' }) as AppointmentItem),
    ...{ renewals: [], newLeads: [], today: [], tomorrow: [], overdue: [] },
  }) as QueueLists

const called = (leadId: string, timestamp: string) => ({ leadId, timestamp }) as CallEvent
/**
 * No adviser is chosen, hence `null` and the empty addresses. The call of 2020 lies before the
 * walk, and 'a' still has his turn: only calls made after the start count.
 */
const walk = (lists: QueueLists) =>
  renderHook(({ lists: all, calls }) => useCallMode(all, null, calls), {
    initialProps: { lists, calls: [called('a', '2020-01-01')] },
  })

test('the card stays with its client whatever others enter or settle, and says when he is gone', () => {
  const { result, rerender } = walk(listsWith('a', 'b', 'c'))
  act(() => result.current.start())
  act(() => result.current.next())
  expect(result.current).toMatchObject({ current: { id: 'b' }, position: 2, total: 3, isGone: false })

  // Somebody new stands in front and 'c' has been settled. 'b' is now third in the list, yet
  // position and total stay as they were at the start.
  rerender({ lists: listsWith('earlier', 'a', 'b'), calls: [] })
  expect(result.current).toMatchObject({ current: { id: 'b' }, position: 2, total: 3, isGone: false })
  rerender({ lists: listsWith('a'), calls: [] })
  expect(result.current).toMatchObject({ current: { id: 'b' }, isGone: true })
  // 'c' was part of the walk but is no longer in the list, so nobody follows and the walk ends.
  // Starting again counts afresh from the present list.
  act(() => result.current.next())
  expect(result.current.current).toBeNull()
  act(() => result.current.start())
  expect(result.current).toMatchObject({ current: { id: 'a' }, position: 1, total: 1 })
})

test('the result of a call leads on to the next client', () => {
  const { result, rerender } = walk(listsWith('a', 'b'))
  act(() => result.current.start())
  expect(result.current.current?.id).toBe('a')
  // The list is unchanged; the call alone moves the card on. The year 2999 makes sure it is later
  // than the start of the walk.
  rerender({ lists: listsWith('a', 'b'), calls: [called('a', '2999-01-01')] })
  expect(result.current).toMatchObject({ current: { id: 'b' }, position: 2, total: 2 })
})

test('whoever was called is not called again in the same walk about his other appointment, or the next attempt', () => {
  const of = (leadId: string, id: string) => ({ id, leadId, bossEmail: '' }) as AppointmentItem
  // Three appointments but two clients, so the total is 2.
  const lists = { ...listsWith(), toCall: [of('a', 'today'), of('b', 'b'), of('a', 'tomorrow')] }
  const { result, rerender } = walk(lists)
  act(() => result.current.start())
  expect(result.current).toMatchObject({ position: 1, total: 2 })
  // After the call, the first appointment of 'a' is replaced by one with a new id. Neither that
  // one nor his 'tomorrow' may bring him back, so after 'b' the walk is over.
  const withAttempt = { ...lists, toCall: [of('a', 'attempt'), ...lists.toCall.slice(1)] }
  rerender({ lists: withAttempt, calls: [called('a', '2999-01-01')] })
  expect(result.current).toMatchObject({ current: { id: 'b' }, position: 2, total: 2 })
  act(() => result.current.next())
  expect(result.current.current).toBeNull()
})

test('a look at another count leaves the walk in its list', () => {
  const renewals = ['a', 'b'].map((id) => ({ id, leadId: id, bossEmail: '' }) as RenewalItem)
  const { result } = walk({ ...listsWith('c'), renewals })
  act(() => result.current.show('renewals'))
  act(() => result.current.start())
  // 'done' has no list of its own. The walk goes on through the renewals it was started in, and
  // `next` finds 'b' there, not 'c' from 'toCall'.
  act(() => result.current.show('done'))
  expect(result.current).toMatchObject({ view: 'done', current: { id: 'a' }, isGone: false, total: 2 })
  act(() => result.current.next())
  expect(result.current.current?.id).toBe('b')
})
