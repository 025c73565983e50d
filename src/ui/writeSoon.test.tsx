import { afterEach, expect, test, vi } from 'vitest'
import { holdsUnsavedText } from './unsavedDraft'
import { writeSoon } from './writeSoon'

afterEach(() => void vi.useRealTimers())

test.each([
  ['after a pause', () => vi.advanceTimersByTime(2000)],
  [
    'when the page is hidden',
    () => {
      vi.spyOn(document, 'hidden', 'get').mockReturnValueOnce(true)
      document.dispatchEvent(new Event('visibilitychange'))
    },
  ],
])('what waits is written once, %s, and until then the browser asks', async (_, come) => {
  vi.useFakeTimers()
  let finish = () => {}
  const write = vi.fn(() => new Promise<void>((resolve) => (finish = resolve)))
  writeSoon(write, 2000)
  expect([write.mock.calls.length, holdsUnsavedText()]).toEqual([0, true])
  come()
  vi.advanceTimersByTime(9000)
  expect([write.mock.calls.length, holdsUnsavedText()]).toEqual([1, true])
  finish()
  await vi.waitFor(() => expect(holdsUnsavedText()).toBe(false))
})
