/*
 * Plays recorded clips into a `Conversation` on two channels and compares the transcript that
 * `finish` gives. `writeOut` takes the place of the real transcription, and wrappers around it
 * record what was sent or make a request hang. One test feeds the hesitation detector directly,
 * with no conversation around it.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { Conversation } from './conversation'
import { utworzWykrywaczWahan } from './hesitation'
import { przeprobkujDo16k } from './sound'
import { lengthOf, rate, soundOf, writeOut } from './testing'

// Runs after a failed test too, so the fake clock of the last one can't leak into another.
afterEach(() => vi.useRealTimers())

const client = [{ clip: 'klient', at: 1000 }] as const
const agent = [{ clip: 'agent', at: 5500 }] as const

/**
 * Both channels advance together, the client's block before the agent's block of the same time.
 * The two sounds get the same `ms`, so the agent's iterator has a block for each step of the loop.
 */
function hear(
  conversation: Conversation,
  ofClient: Parameters<typeof soundOf>[0],
  ofAgent: typeof ofClient,
  ms = 12_000,
) {
  const other = soundOf(ofAgent, ms)
  for (const { block, time } of soundOf(ofClient, ms)) {
    conversation.hear('klient', block, rate, time)
    conversation.hear('agent', other.next().value!.block, rate, time)
  }
}

test('two voices are written down with their names, and silence and hiss are never sent', async () => {
  const sent: number[] = []
  const conversation = new Conversation({
    transcribe: (wav) => {
      // Turns bytes into milliseconds: 44 bytes of WAV header, then 16 samples of 2 bytes for each
      // millisecond. A file of 96,044 bytes is 3000 ms long.
      sent.push((wav.length - 44) / 32)
      return writeOut(wav)
    },
  })
  hear(conversation, client, agent)
  expect(await conversation.finish(12_000)).toBe(
    'Klient: Mam kredyt na mieszkanie i dwoje małych dzieci.\nAgent: Jak wyglądałby wasz budżet, gdyby zabrakło jednej pensji?',
  )
  // Each with its lead-in of up to 300 ms and the pause that closed it.
  expect(sent).toHaveLength(2)
  expect(sent[0]).toBeLessThan(lengthOf('klient') + 1200)
})

test('without headphones the client is also heard in the microphone, and stands there only once', async () => {
  const conversation = new Conversation({ transcribe: writeOut })
  // The echo is the client's own clip, 60 ms later and at 0.4 of its loudness, on the agent's
  // channel.
  hear(conversation, client, [{ clip: 'klient', at: 1060, gain: 0.4 }, ...agent])
  const transcript = await conversation.finish(12_000)
  expect(transcript.match(/Mam kredyt/g)).toHaveLength(1)
  // `[^]*` runs across line breaks and `.*` does not, so "budżet" has to stand on the agent's own
  // line.
  expect(transcript).toMatch(/^Klient: Mam kredyt[^]*\nAgent: .*budżet/)
})

test('a short word waits, and is sent with what follows it', async () => {
  const sent: Uint8Array[] = []
  const transcribe = (wav: Uint8Array) => {
    sent.push(wav)
    return writeOut(wav)
  }
  const joined = new Conversation({ transcribe })
  hear(
    joined,
    [],
    [
      { clip: 'rozumiem', at: 1000 },
      { clip: 'agent', at: 4000 },
    ],
  )
  expect(await joined.finish(12_000)).toBe('Agent: Rozumiem. Jak wyglądałby wasz budżet, gdyby zabrakło jednej pensji?')
  // A single request, though the two clips begin three seconds apart.
  expect(sent).toHaveLength(1)
})

test('a drawn-out "yyy" is counted, and ordinary speech is not', () => {
  const detector = utworzWykrywaczWahan()
  // `at` places a clip, so the list needn't follow the time. The agent's ordinary speech lies
  // between the two hesitations.
  const sound = [...agent, { clip: 'wahanie', at: 1000 }, { clip: 'wahanie', at: 10_500 }] as const
  for (const { block, time } of soundOf(sound, 12_000)) detector.dodajRamke(przeprobkujDo16k(block, rate), time)
  // Compared in tenths of a second, so a start may be off by a frame or two: 10,500 ms becomes
  // 105.
  expect(detector.wynik().czasy.map((time) => Math.round(time / 100))).toEqual([10, 105])
})

test('a request that hangs holds no finished meeting: what came is kept, and the loss is told', async () => {
  // Has to come before `finish`, which sets its limit of 60 seconds with `setTimeout`; on the real
  // clock the test would wait that long.
  vi.useFakeTimers()
  const onBlad = vi.fn()
  const hangs = (_: Uint8Array, signal: AbortSignal) =>
    new Promise<string>((_resolve, reject) => signal.addEventListener('abort', () => reject(new Error('too late'))))
  let calls = 0
  // The client speaks first, so his segment is the first call and gets its text. The agent's hangs
  // until the signal aborts it.
  const transcribe = (wav: Uint8Array, signal: AbortSignal) => (calls++ === 0 ? writeOut(wav) : hangs(wav, signal))
  const conversation = new Conversation({ transcribe, onBlad })
  hear(conversation, client, agent)

  // Not awaited here: the promise can't settle until the clock has been moved on.
  const finished = conversation.finish(12_000)
  await vi.advanceTimersByTimeAsync(60_000)
  expect(await finished).toBe('Klient: Mam kredyt na mieszkanie i dwoje małych dzieci.')
  expect(onBlad).toHaveBeenCalledTimes(1)
})
