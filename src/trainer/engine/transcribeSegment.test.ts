/*
 * Runs przepiszFragment against a fake server that answers from a list, with fake timers so that
 * the pauses between tries take no real time. The number of requests shows whether it tried again.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { fakeServer } from '@/platform/fakeDevice'
import { przepiszFragment } from './transcribeSegment'

vi.mock('@/platform/accounts/currentAccount', () => ({ idToken: async () => 'token', checkAccount: () => {} }))

beforeEach(() => vi.useFakeTimers())
afterEach(() => vi.useRealTimers())

/**
 * The catch turns a rejection into a value at once, so it is already handled when the clock moves
 * on. Ten seconds cover both pauses, 1.5 s and 3 s.
 */
async function writeOut() {
  const outcome = przepiszFragment(new Uint8Array(2)).catch((error: unknown) => error)
  await vi.advanceTimersByTimeAsync(10_000)
  return outcome
}

test('two failures are made up for, the third is told', async () => {
  fakeServer([500, {}], 'offline', [200, { text: ' Dzień dobry. ' }])
  expect(await writeOut()).toBe('Dzień dobry.')
  // The fourth answer must never be reached; its text would show up if a fourth try were made.
  const asked = fakeServer([500, {}], [500, {}], [502, { details: 'busy' }], [200, { text: 'late' }])
  expect(await writeOut()).toMatchObject({ message: 'busy', staly: false })
  expect(asked).toHaveBeenCalledTimes(3)
})

test.each([403, 501])('a service that is switched off or missing (%i) is not asked again', async (status) => {
  const asked = fakeServer([status, { error: 'Dyktafon jest wyłączony.' }], [200, { text: 'late' }])
  expect(await writeOut()).toMatchObject({ message: 'Dyktafon jest wyłączony.', staly: true })
  expect(asked).toHaveBeenCalledTimes(1)
})

test.each([' … ', '-', '', 'Dziękuję za uwagę. I jeszcze coś.', 'Napisy stworzone przez społeczność'])(
  'what recognisers make of silence is no text: %j',
  async (text) => {
    // One matching phrase empties the whole text, even with other words beside it.
    fakeServer([200, { text }])
    expect(await writeOut()).toBe('')
  },
)
