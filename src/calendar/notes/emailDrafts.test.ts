/*
 * Checks how requestEmailDrafts builds its request and reads the answer, with callFunction mocked
 * so that nothing leaves the machine, and how draftMailLink splits a draft. modelAnswers sets the
 * reply for a test, and the recorded calls are cleared before each one so that they cannot count
 * in the next.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { callFunction } from '@/platform/callFunction'
import { draftMailLink, requestEmailDrafts } from './emailDrafts'

vi.mock('@/platform/callFunction')

const drafts = { formal: 'Temat: OC\n\nSzanowna Pani', casual: 'Temat: OC\n\nCześć' }
const toast = vi.fn()

function modelAnswers(text: string) {
  const answer: object = { candidates: [{ content: { parts: [{ text }] } }] }
  vi.mocked(callFunction).mockResolvedValue({ ok: true, status: 200, answer, response: new Response() })
}

beforeEach(() => void vi.clearAllMocks())

test('the model gets resolved dates and the names, and its fenced answer is read', async () => {
  modelAnswers(`\`\`\`json\n${JSON.stringify(drafts)}\n\`\`\``)
  // Months count from 0, so this is 4 March 2026 and "jutro" has to become 05.03.2026.
  expect(await requestEmailDrafts('Marek i Ewa, jutro OC', 'panel', toast, new Date(2026, 2, 4))).toEqual(drafts)
  const request = JSON.stringify(vi.mocked(callFunction).mock.calls[0][1])
  expect(request).toContain('05.03.2026')
  expect(request).toContain('Wykryte imiona w tekście: Marek, Ewa.')
})

test.each(['{"formal":"Temat: OC"}', '{"formal":{"body":"a"},"casual":"b"}', 'null', ''])(
  'the answer %j gives no drafts',
  async (answer) => {
    modelAnswers(answer)
    expect(await requestEmailDrafts('Spotkanie o OC', 'window', toast)).toBeNull()
    expect(toast).toHaveBeenCalledWith({ type: 'error', message: expect.stringContaining('Błąd interpretacji') })
  },
)

// The spaces around the text do not count, which leaves it one character below the shortest
// length.
test('four characters are not sent', async () => {
  expect(await requestEmailDrafts(' OC/A ', 'panel', toast)).toBeNull()
  expect(callFunction).not.toHaveBeenCalled()
  expect(toast).toHaveBeenCalledWith({ type: 'error', message: expect.stringContaining('najpierw jakieś założenia') })
})

// Line breaks between subject and body are dropped, while those inside the body stay as %0A.
// "Witam:" has nothing after the colon on its line, so it is a greeting and the whole draft
// becomes the body.
test.each([
  ['TEMAT:\n OC & AC \r\n\r\nA\nB', 'mailto:?subject=OC%20%26%20AC&body=A%0AB'],
  ['Objet : OC\n\nA', 'mailto:?subject=OC&body=A'],
  ['Witam:\n\nA', 'mailto:?subject=&body=Witam%3A%0A%0AA'],
])('%j opens as %s', (draft, link) => {
  expect(draftMailLink(draft)).toBe(link)
})
