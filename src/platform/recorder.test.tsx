import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { fakePhoneRecorder, fakeServer } from './fakeDevice'

vi.mock('./accounts/currentAccount', () => ({ idToken: async () => 'token' }))

let recorder: typeof import('./recorder')
const alert = vi.fn()

beforeEach(async () => {
  vi.resetModules()
  recorder = await import('./recorder')
  vi.useFakeTimers({ toFake: ['setTimeout', 'Date'] })
  vi.stubGlobal('alert', alert.mockClear())
  for (const level of ['warn', 'error'] as const) vi.spyOn(console, level).mockImplementation(() => {})
})

afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

/** Presses a microphone button twice and tells what its screen was told. */
async function dictate(): Promise<string[]> {
  const told: string[] = []
  let isRecording = false
  let presses = 0
  const press = async () => {
    const tell = (news: string) => void told.push(news)
    await recorder.toggleDictation({
      isRecording,
      setRecording: (is) => (isRecording = is),
      onText: tell,
      notify: tell,
    })
    presses++
  }
  await press()
  if (!isRecording) return told
  void press()
  while (presses < 2) await vi.advanceTimersByTimeAsync(100)
  return told
}

test.each<[string, Parameters<typeof fakeServer>, string[]]>([
  ['a network that returns', ['offline', [503, {}], [200, { text: ' Dzień dobry ' }]], ['Dzień dobry', 'done']],
  ['silence', [[200, {}]], ['done']],
  ['a server that stays busy', ['offline', [429, {}], [503, {}]], ['error']],
  ['a lasting refusal', [[400, { details: 'Zły format' }]], ['error']],
])('a recording meets %s', async (_, replies, ending) => {
  const microphone = fakePhoneRecorder()
  const fetch = fakeServer(...replies)

  expect(await dictate()).toEqual(['recording', 'transcribing', ...ending])
  expect(fetch).toHaveBeenCalledTimes(replies.length)
  expect(fetch.mock.calls[0][0]).toContain('/transcribeKelvoAudio?mime=audio%2Faac&lang=pl')
  expect(microphone.isOn).toBe(false)
})

test('a server without speech to text says so, and no second recording is made in vain', async () => {
  fakePhoneRecorder()
  fakeServer([501, { error: 'Nie skonfigurowano.' }])

  expect(await dictate()).toEqual(['recording', 'transcribing'])
  expect(await dictate()).toEqual([])
  expect(alert.mock.calls.flat()).toEqual(['Nie skonfigurowano.', 'Nie skonfigurowano.'])
})

test('a refused microphone is reported as such', async () => {
  fakePhoneRecorder({ isAllowed: false })
  expect(await dictate()).toEqual(['no-permission'])
})

test('a stop-all drops the recording and tells its owner', async () => {
  const microphone = fakePhoneRecorder()
  const fetch = fakeServer()
  const setRecording = vi.fn()
  await recorder.toggleDictation({ isRecording: false, setRecording, onText: vi.fn() })

  document.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape' }))
  await vi.runAllTimersAsync()

  expect(setRecording.mock.calls.flat()).toEqual([true, false])
  expect(microphone.isOn).toBe(false)
  expect(fetch).not.toHaveBeenCalled()
})
