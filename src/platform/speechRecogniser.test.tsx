/*
 * Checks when a recogniser may listen, first with fake browser recognisers and then with a fake
 * phone plugin. Timers are faked throughout, so cooldowns and time-outs pass only when a test
 * advances them. `heard` lists the fakes in order of creation, and the tests read from it what
 * really reached the device, whatever was asked of the wrapper above.
 */
import { fireEvent, render, screen } from '@testing-library/react'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { fakeRecognisers, fakeShell } from './fakeDevice'
import { wylaczMikrofony } from './microphones'
import type { Recogniser } from './recogniserTypes'
import { createRecogniser, stopRecognizerAndWait } from './speechRecogniser'

let heard: ReturnType<typeof fakeRecognisers>

beforeEach(() => {
  vi.useFakeTimers()
  heard = fakeRecognisers()
})

afterEach(() => {
  // Permanent recognisers outlast a plain stop-all, so without `wszystkie` one left on here would
  // be counted by a later test.
  wylaczMikrofony({ wszystkie: true })
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

function listening(settings: Partial<Recogniser> = {}): Recogniser {
  const recogniser = Object.assign(createRecogniser() as Recogniser, settings)
  recogniser.start()
  return recogniser
}

test('a stop-all spares a permanent recogniser, and what it stopped cannot restart for three seconds', () => {
  const dictation = listening()
  listening({ __staly: true })
  expect(wylaczMikrofony()).toBe(1)

  vi.advanceTimersByTime(2000)
  dictation.start()
  expect(heard.map(({ isOn }) => isOn)).toEqual([false, true])

  // This makes 3100 ms since the stop. The count of 2 below shows that dictation is on again, and
  // that `wszystkie` takes the permanent one as well.
  vi.advanceTimersByTime(1100)
  dictation.start()
  expect(wylaczMikrofony({ wszystkie: true })).toBe(2)
})

test('a recogniser that loops or was refused the microphone never starts again', () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  const looping = listening()
  // With the start inside `listening` this asks for 16 starts, of which 10 get through. The
  // eleventh trips the guard.
  for (let start = 0; start < 15; start++) looping.start()
  const refused = listening()
  heard[1].fail('audio-capture')

  // A minute empties any window of recent starts, so what still holds both back is the lasting
  // block.
  vi.advanceTimersByTime(60_000)
  looping.start()
  refused.start()
  expect(heard.map(({ starts }) => starts)).toEqual([10, 1])
})

// The acts are functions because their elements exist only after the test body has rendered them.
test.each([
  ['a plain button', () => fireEvent.click(screen.getByText('plain')), false],
  ['Enter in an input', () => fireEvent.keyDown(screen.getByTitle('line'), { key: 'Enter' }), false],
  ['Enter in a text area', () => fireEvent.keyDown(screen.getByTitle('area'), { key: 'Enter' }), true],
  ['a microphone button', () => fireEvent.click(screen.getByText('microphone')), true],
  ['a button in a spared region', () => fireEvent.click(screen.getByText('spared')), true],
])('listening after %s', (_, act, isOn) => {
  render(
    <>
      <button>plain</button>
      <button data-mikrofon>microphone</button>
      <div data-zostaw-mikrofon>
        <button>spared</button>
      </div>
      <input title="line" />
      <textarea title="area" />
    </>,
  )
  listening()
  act()
  expect(heard[0].isOn).toBe(isOn)
})

test('waiting for the last words ends even when the recogniser never does', async () => {
  const ended = vi.fn()
  void stopRecognizerAndWait(listening()).then(ended)
  // The fake never reports its end, so the 1500 ms time-out has to finish the wait. The promise
  // then resolves 80 ms later, at 1580 ms.
  await vi.advanceTimersByTimeAsync(1500)
  expect(ended).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(80)
  expect(ended).toHaveBeenCalled()
})

function phoneListening(speechRecognition: string) {
  const listeners = new Map<string, (event: object) => void>()
  const permission = async () => ({ speechRecognition })
  const { SpeechRecognition: plugin } = fakeShell({
    SpeechRecognition: {
      checkPermissions: permission,
      requestPermissions: permission,
      start: vi.fn(async () => {}),
      stop: async () => {},
      async addListener(name: string, listener: (event: object) => void) {
        listeners.set(name, listener)
        // Removing a listener also takes it off the map, so an empty map proves that the
        // recogniser cleaned up after itself.
        return { remove: async () => listeners.delete(name) }
      },
    },
  })
  const events: string[] = []
  const recogniser = listening({
    continuous: true,
    interimResults: true,
    // An unfinished text is logged with "…" and a final one with ".", which lets one list show
    // both the order and the kind of events.
    onresult: ({ results }) => events.push(`${results[0][0].transcript}${results[0].isFinal ? '.' : '…'}`),
    onerror: ({ error }) => events.push(error),
    onend: () => events.push('end'),
  })
  async function emit(name: string, event: object) {
    // Starting passes through several promises, the permission among them. They must settle first,
    // or the listener would not be registered yet and the event would be lost.
    await vi.runAllTimersAsync()
    listeners.get(name)?.(event)
  }
  return { recogniser, plugin, events, listeners, emit }
}

test("the phone's unfinished texts become final at each pause and at the stop, never twice", async () => {
  const { recogniser, plugin, events, listeners, emit } = phoneListening('granted')
  await emit('partialResults', { matches: ['dzień dobry'] })
  await emit('listeningState', { status: 'stopped' })
  // The phone repeats the text that the pause has just made final. It must add nothing to the
  // events.
  await emit('partialResults', { matches: ['dzień dobry'] })
  await emit('partialResults', { matches: ['dzwonię'] })
  await recogniser.stop()

  expect(events).toEqual(['dzień dobry…', 'dzień dobry.', 'dzwonię…', 'dzwonię.', 'end'])
  // Once at the beginning and once more after the pause, since the recogniser is continuous.
  expect(plugin.start).toHaveBeenCalledTimes(2)
  expect(listeners.size).toBe(0)
})

test.each([
  ['denied', ['not-allowed', 'end']],
  ['granted', ['end']],
])('the phone does not listen after a stop during the permission dialog (%s)', async (permission, expected) => {
  const { recogniser, plugin, events } = phoneListening(permission)
  // Comes in the same tick as the start, before the permission promise can answer. A refusal is
  // still reported, but even a consent must not open the microphone.
  recogniser.stop()
  await vi.runAllTimersAsync()
  expect(events).toEqual(expected)
  expect(plugin.start).not.toHaveBeenCalled()
})
