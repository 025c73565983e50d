/*
 * Checks how a gateway answer becomes a NumberCheck, with callFunction replaced by a mock so that
 * no request leaves the test. The helpers set the mock's next answer and must run before the check
 * is called.
 */
import { expect, test, vi } from 'vitest'
import { callFunction } from '@/platform/callFunction'
import { handleCheckSpamNumber } from './checkNumber'

vi.mock('@/platform/callFunction', () => ({ callFunction: vi.fn() }))

/**
 * Only status 200 counts as ok, which is what separates an answer from a refusal.
 */
function serverAnswers(status: number, answer: object) {
  vi.mocked(callFunction).mockResolvedValue({ status, ok: status === 200, answer, response: new Response() })
}

/**
 * The sources are given without titles, so the results show the fallback title.
 */
function modelSays(text: string, ...addresses: string[]) {
  const groundingMetadata = { groundingChunks: addresses.map((uri) => ({ web: { uri } })) }
  serverAnswers(200, { candidates: [{ content: { parts: [{ text }] }, groundingMetadata }] })
}

test('the last nine digits are judged, and only web addresses become sources', async () => {
  modelSays('```json\n{"verdict":"SPAM","riskScore":8,"reportsCount":14}\n```', 'javascript:x', 'https://a.example/')
  expect(await handleCheckSpamNumber('+48 601-234-567')).toMatchObject({
    verdict: 'SPAM',
    riskScore: 8,
    reportsCount: '14',
    foundSources: [{ title: 'Wynik z Google', url: 'https://a.example/' }],
  })
  // The prompt holds the number both joined and in groups of three, without the +48.
  expect(JSON.stringify(vi.mocked(callFunction).mock.lastCall)).toMatch(/numer 601234567 .*601 234 567/)
})

// No JSON, an empty object, and an unknown verdict with an owner that is not text: none holds a
// usable verdict or summary.
test.each(['Nie wiem.', '{}', '{"verdict":"OK","owner":{"name":"X"}}'])(
  'the answer %s is told as a failure, not as "nothing reported"',
  async (text) => {
    modelSays(text)
    expect(await handleCheckSpamNumber('601234567')).toMatchObject({
      verdict: 'NEUTRAL',
      reportsCount: '—',
      summary: 'Nie udało się sprawdzić numeru: Błąd AI',
    })
  },
)

test('a refusal is told as a failure, not as a clean number', async () => {
  serverAnswers(403, { error: 'Wyłączone.' })
  expect((await handleCheckSpamNumber('601234567')).summary).toBe('Nie udało się sprawdzić numeru: Wyłączone.')
})
