import 'fake-indexeddb/auto'
import { act, renderHook } from '@testing-library/react'
import { afterEach, expect, test, vi } from 'vitest'
import { fakePhoneRecorder, fakeServer } from '@/platform/fakeDevice'
import { useDraftDictation } from './useDraftDictation'

vi.mock('@/platform/accounts/currentAccount', () => ({ idToken: async () => 'token', auth: {} }))

afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

async function settle(seconds = 3) {
  for (let step = 0; step < seconds * 10; step++) await act(() => vi.advanceTimersByTimeAsync(100))
}

test.each<[string, Parameters<typeof fakeServer>, string[]]>([
  ['holds it up no longer, and comes', [[200, { text: 'ma psa' }]], ['saved', 'ma psa']],
  ['waits there when it cannot be written out, and nobody is asked', ['offline', 'offline', 'offline'], ['saved']],
])('what is being said into the field beside a note %s', async (_name, replies, expected) => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'Date'] })
  for (const level of ['warn', 'error'] as const) vi.spyOn(console, level).mockImplementation(() => {})
  fakePhoneRecorder()
  fakeServer(...replies)
  const confirm = vi.fn()
  vi.stubGlobal('confirm', confirm)
  const happened: string[] = []
  const draft = { setAiToast: () => {}, listeningText: '', endsOthers: true }
  const beside = renderHook(() =>
    useDraftDictation({ ...draft, onSpoken: (text) => happened.push(text), onSave: () => {} }),
  )
  const note = renderHook(() =>
    useDraftDictation({ ...draft, subject: 'anna jan', onSpoken: () => {}, onSave: () => happened.push('saved') }),
  )

  act(() => beside.result.current.voice.toggle())
  await settle()
  act(() => note.result.current.save())
  await settle(9)
  expect(happened).toEqual(expected)
  expect(confirm).not.toHaveBeenCalled()
  expect(beside.result.current.voice.sendsAgain).toBe(expected.length === 1)
})
