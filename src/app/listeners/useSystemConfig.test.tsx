import { beforeEach, expect, test, vi } from 'vitest'
import { takeForcedRefresh } from './useSystemConfig'

const noon = Date.parse('2026-09-17T12:00:00Z')

beforeEach(() => localStorage.clear())

test.each([
  [4000, false],
  [6000, true],
])('an order %i ms after the last forced reload: %s', (later, reloads) => {
  takeForcedRefresh(noon, noon)
  expect(takeForcedRefresh(noon + later, noon + later)).toBe(reloads)
})

test('a device whose clock is an hour slow reloads once', () => {
  const deviceTime = noon - 3_600_000
  expect([takeForcedRefresh(noon, deviceTime), takeForcedRefresh(noon, deviceTime + 1000)]).toEqual([true, false])
})

test('a browser that would forget the reload makes none, or it would never end', () => {
  const refusal = vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
    throw new DOMException('Blocked', 'SecurityError')
  })
  expect(takeForcedRefresh(noon, noon)).toBe(false)
  refusal.mockRestore()
})
