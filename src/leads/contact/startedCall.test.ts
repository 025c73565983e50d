import { afterEach, expect, test, vi } from 'vitest'
import { forgetStartedCall, noteStartedCall, startedCall } from './startedCall'

afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

test('a started call is asked about on the same day, of whoever has made it, and once', () => {
  const kept = new Map<string, string>()
  vi.stubGlobal('localStorage', {
    getItem: (key: string) => kept.get(key) ?? null,
    setItem: (key: string, value: string) => kept.set(key, value),
    removeItem: (key: string) => kept.delete(key),
  })
  vi.useFakeTimers({ now: new Date('2026-03-20T10:00:00Z') })
  const call = { leadId: 'kowalski', meetingId: 'spotkanie' }
  noteStartedCall('ja', call)
  expect([startedCall('ja'), startedCall('inny')]).toEqual([call, null])

  vi.setSystemTime(new Date('2026-03-21T10:00:00Z'))
  expect(startedCall('ja')).toBeNull()

  noteStartedCall('ja', call)
  forgetStartedCall()
  expect(startedCall('ja')).toBeNull()
})
