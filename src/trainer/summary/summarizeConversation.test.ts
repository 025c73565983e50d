/*
 * Runs summarizeConversation whole against a fake server that answers with prepared model texts.
 * The tests look at both ends: the prompts that were sent and the summary or error that came back.
 * They cover the split between card and training, the limit for a long talk, and answers that must
 * be refused.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { fakeServer, modelSays } from '@/platform/fakeDevice'
import { summarizeConversation } from './summarizeConversation'

vi.mock('@/platform/accounts/currentAccount', () => ({ idToken: async () => 'token', checkAccount: () => {} }))
// A quote that is not found in the transcript logs a warning, which would clutter the test output.
beforeEach(() => vi.spyOn(console, 'warn').mockImplementation(() => {}))
afterEach(() => vi.restoreAllMocks())

const context = { company: 'Jarzębina TU', terms: 'Karencja 90 dni.', notes: '- [1.01.2026] ma psa' }

async function summarize(transcript: string) {
  const onProgress = vi.fn<(message: string) => void>()
  const work = { signal: new AbortController().signal, onProgress }
  const summary = await summarizeConversation({ transcript, maPodpisy: true, liczby: null }, context, work)
  return { summary, progress: onProgress.mock.calls.flat() }
}

/**
 * Digs the prompt text out of each request body, in the order in which the requests were made.
 */
const promptsOf = (fetch: ReturnType<typeof fakeServer>) =>
  fetch.mock.calls.map(([, { body }]) => JSON.parse(String(body)).geminiPayload.contents[0].parts[0].text as string)

test('the note leaves the agent out of it; the training is for him alone', async () => {
  const answer =
    '## ⚠️ Obiekcje\n«za drogo» – boi się. Status: niewyjaśniona (agent zmienił temat)\n=== TRENING ===\n## 🔧 Do poprawy'
  // The expected card shows each step: the quote is found despite its capital letter, the spaced
  // dash turns into a comma, the bracket after the status goes, and the training is cut off.
  const asked = fakeServer(modelSays(answer))
  const { summary } = await summarize('Klient: Za drogo.\nAgent: To jak lokata.')
  expect(summary.card).toBe('## ⚠️ Obiekcje\n„za drogo”, boi się. Status: niewyjaśniona')
  expect(summary.shown).toMatch(/niewyjaśniona\n\n---\n\n# 🎓 Trening dla Ciebie\n\*Widzisz.*\*\n\n## 🔧 Do poprawy$/)

  const [prompt] = promptsOf(asked)
  const blocks = [
    'To było spotkanie online',
    'DANE OWU (Jarzębina TU)',
    'NOTATKI Z KARTY KLIENTA (wcz',
    '- [U5] ',
    'PEŁNA',
  ]
  const places = blocks.map((block) => prompt.lastIndexOf(block))
  expect(places).toEqual(places.toSorted((a, b) => a - b))
  // Needed beside the order check: a missing first block gives -1, which would still sort
  // correctly.
  expect(places).not.toContain(-1)
})

test('a talk of 18,000 characters goes whole, one more and it goes in parts', async () => {
  // 8 characters of label, 91 letters and a line break make 100, so 180 lines are exactly 18,000.
  const line = `Klient: ${'a'.repeat(91)}\n`
  const talk = line.repeat(180)
  const asked = fakeServer(modelSays('## 📋 Notatka'))
  // The last line break gives way to a letter, because trimming would otherwise shorten the talk
  // to 17,999.
  expect((await summarize(`${talk.slice(0, -1)}b`)).progress).toEqual([])
  expect(asked).toHaveBeenCalledTimes(1)

  const inParts = fakeServer(modelSays('notatki A'), modelSays('notatki B'), modelSays('## 📋 Notatka'))
  const { progress } = await summarize(`${talk}b`)
  expect(progress.at(-1)).toBe('Piszę podsumowanie całej rozmowy')
  expect(promptsOf(inParts)[2]).toContain('[Część 1/2]\nnotatki A\n\n[Część 2/2]\nnotatki B')

  // One empty note fails the whole summary, even though the other part was read.
  fakeServer(modelSays('notatki A'), modelSays(''), modelSays('## 📋 Notatka'))
  await expect(summarize(`${talk}b`)).rejects.toThrow('Pusta notatka z części 2')
})

test.each(['', 'Nie mogę podsumować tej rozmowy.', '=== TRENING ===\n## 🎯 Jedna rzecz na następne spotkanie'])(
  '"%s" is no summary',
  async (answer) => {
    // The third answer does have a heading, but only behind the marker, so its card is empty and
    // it is refused as well.
    fakeServer(modelSays(answer))
    await expect(summarize('Klient: Za drogo.')).rejects.toThrow('podsumowania')
  },
)
