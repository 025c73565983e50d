import { act, render, renderHook } from '@testing-library/react'
import { Activity } from 'react'
import { beforeEach, expect, test, vi } from 'vitest'
import { DatabaseError, where } from '@/core/database/documents'
import { listenList } from '@/platform/database'
import { useLatest, useList } from './useLive'

vi.mock('@/platform/database', () => ({ db: {}, listenList: vi.fn() }))

const stop = vi.fn()
beforeEach(() => {
  vi.clearAllMocks()
  vi.mocked(listenList).mockReturnValue(stop)
})

function renderTasks(owner: string | null) {
  return renderHook((owner) => useList(owner ? ['tasks'] : null, [where('owner', '==', owner)]), {
    initialProps: owner,
  })
}

function deliver(id?: string, isComplete = true): void {
  const records = id ? [{ id }] : []
  const delivery = { records, changes: [], isComplete, fromCache: !isComplete, hasPendingWrites: false }
  act(() => vi.mocked(listenList).mock.lastCall?.[3](delivery))
}

test('a query written in place is listened to once, and the next one never shows its records', () => {
  const { result, rerender } = renderTasks('ada')
  deliver('of ada')
  rerender('ada')
  expect(result.current).toMatchObject({ records: [{ id: 'of ada' }], loading: false })
  expect(listenList).toHaveBeenCalledTimes(1)

  rerender('ola')
  expect(result.current).toMatchObject({ records: [], loading: true })
  rerender(null)
  expect(result.current).toMatchObject({ records: [], loading: false })
  expect(stop).toHaveBeenCalledTimes(2)
})

test('a refusal takes the records away', () => {
  const { result } = renderTasks('ada')
  deliver('of ada')
  act(() => vi.mocked(listenList).mock.lastCall?.[4]?.(new DatabaseError('permission-denied')))
  expect(result.current).toMatchObject({ records: [], loading: false, error: { code: 'permission-denied' } })
})

test('without a connection a list that the device lacks is no empty one', () => {
  const { result } = renderTasks('ada')
  deliver(undefined, false)
  expect(result.current).toMatchObject({ records: [], loading: false, error: { code: 'unavailable' } })
  deliver()
  expect(result.current).toMatchObject({ records: [], isComplete: true, error: null })
})

test('only the newest request settles, and none after the screen has gone', async () => {
  const { result, unmount } = renderHook(useLatest)
  const settled = vi.fn()
  result.current(Promise.resolve('older')).then(settled, settled)
  result.current(Promise.reject(new Error('older'))).then(settled, settled)
  expect(await result.current(Promise.resolve('newest'))).toBe('newest')

  result.current(Promise.resolve('too late')).then(settled, settled)
  unmount()
  await new Promise((resolve) => setTimeout(resolve))
  expect(settled).not.toHaveBeenCalled()
})

test('what was asked for before the screen waited hidden settles when it is back', async () => {
  const settled = vi.fn()
  let latest: ReturnType<typeof useLatest>
  function Screen() {
    latest = useLatest()
    return null
  }
  const screen = (mode: 'visible' | 'hidden') => (
    <Activity mode={mode}>
      <Screen />
    </Activity>
  )
  const { rerender } = render(screen('visible'))
  latest!(Promise.resolve('answer')).then(settled)
  rerender(screen('hidden'))
  await new Promise((resolve) => setTimeout(resolve))
  expect(settled).not.toHaveBeenCalled()
  rerender(screen('visible'))
  await vi.waitFor(() => expect(settled).toHaveBeenCalledWith('answer'))
})
