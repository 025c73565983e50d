import { act, renderHook } from '@testing-library/react'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { useVersionCheck } from './useVersionCheck'

const ask = vi.fn<() => Promise<unknown>>()
const serve = (version: unknown) => ask.mockResolvedValue({ ok: true, json: async () => ({ version }) })

async function after(seconds: number, event?: string) {
  await act(() => vi.advanceTimersByTimeAsync(seconds * 1000))
  if (event) await act(async () => window.dispatchEvent(new Event(event)))
}

beforeEach(() => {
  vi.useFakeTimers()
  vi.stubGlobal('fetch', ask.mockReset())
  serve('3.67.1')
})
afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
})

test.each([
  [10, 'focus', 1],
  [31, 'focus', 2],
  [1, 'online', 2],
  [301, undefined, 2],
])('%i s after the start, %s makes it %i checks', async (seconds, event, checks) => {
  renderHook(() => useVersionCheck('3.67.1'))
  await after(seconds, event)
  expect(ask).toHaveBeenCalledTimes(checks)
})

test('a hidden page and a switched-off check ask nothing', async () => {
  renderHook(() => useVersionCheck('3.67.1', false))
  vi.spyOn(document, 'hidden', 'get').mockReturnValue(true)
  renderHook(() => useVersionCheck('3.67.1'))
  await after(601, 'online')
  expect(ask).not.toHaveBeenCalled()
})

test('a newer version stays found through failures and older answers', async () => {
  serve('3.100.0')
  const { result } = renderHook(() => useVersionCheck('3.67.1'))
  for (const change of [() => ask.mockRejectedValue(new TypeError('offline')), () => serve(4), () => serve('3.67')]) {
    change()
    await after(300)
    expect(result.current).toBe('3.100.0')
  }
})
