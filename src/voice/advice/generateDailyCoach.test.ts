/*
 * Checks the daily coach from portfolio to tag: the facts put into the prompt, what leaves the
 * device, and which client's card each piece of advice lands on. Most tests share one summary of
 * two clients with a fixed day. A fake server plays the model, so a test can read the posted body
 * or choose the reply.
 */
import { afterEach, expect, test, vi } from 'vitest'
import type { HistoryEntry, Lead } from '@/core/records/lead'
import { fakeServer, modelSays } from '@/platform/fakeDevice'
import { coachTagOf } from './coachTags'
import { generateDailyCoach } from './generateDailyCoach'
import { coachPromptBlocks, dailyCoachPrompt, potentialCommission } from '../prompts/dailyCoachPrompt'
import { summarizePortfolio } from './summarizePortfolio'

// Stands in for a signed-in account, so that requests can be made without one.
vi.mock('@/platform/accounts/currentAccount', () => ({ idToken: async () => 'token' }))
afterEach(() => vi.unstubAllGlobals())

/**
 * The text doubles as the id, so two notes with equal text would share one.
 */
const note = (content: string, date: string): HistoryEntry => ({ id: content, type: 'note', content, date })
/**
 * Jan comes second in the input but first in the priorities, with 8 points against 4. That makes
 * him [[OSOBA_1]] and Ewa [[OSOBA_2]] in the tests below.
 */
const summary = summarizePortfolio(
  [
    { id: 'ewa', name: 'Ewa Lis', phone: '601234567' },
    {
      id: 'jan',
      name: 'Jan Sobol',
      companyName: 'Studio "Kreska"',
      status: 'Kontakt',
      activePolicy: { premium: '2400', commissionPercent: '15' },
      history: [note('Jan Sobol (Studio "Kreska") oddzwoni po operacji', '2026-03-18')],
    },
  ] as Lead[],
  new Date('2026-03-20T10:00:00Z'),
)

// 15% of 2400 is 360, and a bonus of 10 raises that by a tenth to 396. Without a commission
// percent the result is 0, however large the amount.
test.each([
  [{ activePolicy: { premium: '2400 zł', commissionPercent: '15', commissionBonus: 10 } }, 396],
  [{ offer: { commissionPercent: 10 }, amount: '1000' }, 100],
  [{ activePolicy: { premium: '2400' } }, 0],
  [{ amount: 2400 }, 0],
])('%j may bring %i', (fields, commission) => {
  expect(potentialCommission({ id: 'l', ...fields } as Lead)).toBe(commission)
})

test('the model gets the facts of each priority, but no name and no illness', async () => {
  // The blocks still carry real names, while the illness is already hidden. Names give way to
  // placeholders on the way to the server, which the posted body shows further down.
  const { priorityBlocks, stats, alertBlocks } = coachPromptBlocks(summary, 'EUR')
  // From 18 to 20 March is 2 days. Ewa has no history, which reads as 999 days of silence, and no
  // commission is mentioned for her.
  expect(priorityBlocks.split('\n')).toEqual([
    '[PRIORYTET 1] Jan Sobol | score 8/10 | 2d bez kontaktu | status: Kontakt | Potencjalna prowizja: ~360 EUR | BRAK następnego kroku',
    '  Historia (ostatnie wpisy):',
    '    [18.03.2026] Jan Sobol (Studio "Kreska") oddzwoni po [dane wrażliwe ukryte]',
    '',
    '[PRIORYTET 2] Ewa Lis | score 4/10 | 999d bez kontaktu | status: ? | BRAK następnego kroku',
    '  Historia: brak',
  ])
  expect(alertBlocks).toContain('GORĄCY BEZ TERMINU: Jan Sobol (8/10, 2d bez kontaktu)')
  expect(stats).toContain('Łączna potencjalna prowizja w priorytetach: ~360 EUR')

  const fetch = fakeServer(modelSays('{}'))
  await generateDailyCoach(summary)
  const prompt = JSON.parse(String(fetch.mock.calls[0][1].body)).geminiPayload.contents[0].parts[0].text
  expect(prompt).toContain('[[OSOBA_1]] ([[FIRMA_1]]) oddzwoni')
  expect(prompt).not.toMatch(/Sobol|Kreska|Lis\b|601234567|operacji/)
})

// Polish needs a different noun form for 1, 3 and 7 policies. With 0 the headline takes another
// shape and names the hot clients as well.
test.each([
  [0, '1 gorących klientów i 0 polis'],
  [1, '1 polisa w'],
  [3, '3 polisy w'],
  [7, '7 polis w'],
])('with %i policies the sample headline says "%s"', (signedLastWeek, words) => {
  expect(dailyCoachPrompt({ ...summary, signedLastWeek }, '', 'PLN')).toContain(words)
})

// A name beats the position, so swapped advice still finds its owner. A stranger is dropped, while
// a title before the name does no harm. Blank names fall back to position, and the third finds no
// priority left.
test.each([
  [
    ['[[OSOBA_2]]', '[[OSOBA_1]]'],
    ['ewa', 'jan'],
  ],
  [['Piotr Nowak', 'Pani [[OSOBA_2]]'], ['ewa']],
  [
    ['', '', ''],
    ['jan', 'ewa'],
  ],
])('advice about %j goes to the cards %j', async (names, leadIds) => {
  fakeServer(modelSays(JSON.stringify({ lead_insights: names.map((lead_name) => ({ lead_name })) })))
  const { answer } = await generateDailyCoach(summary)
  expect(answer?.lead_insights.map(({ _leadId }) => _leadId)).toEqual(leadIds)
  // Placeholders must be resolved, and neither phone numbers nor history may slip into an answer
  // that is kept on the device.
  expect(JSON.stringify(answer)).not.toMatch(/OSOBA_|601234567|oddzwoni/)
})

// The notice separates this from a failure: asking again would not help.
test('an empty portfolio costs no question', async () => {
  const fetch = fakeServer(modelSays('{}'))
  expect(await generateDailyCoach(summarizePortfolio([]))).toMatchObject({ answer: null, notice: expect.any(String) })
  expect(fetch).not.toHaveBeenCalled()
})

// Without a tag the score decides, 7 being hot and 3 gone. A known tag overrules even 9 points.
test.each([
  [undefined, 7, 'dailyCoach.tagHot'],
  [undefined, 3, 'dailyCoach.tagGone'],
  ['STUCK', 9, 'dailyCoach.tagStuck'],
  ['CHAUD', 9, 'dailyCoach.tagWarm'],
])('the tag %s at %i points shows as %s', (tag, _score, labelKey) => {
  expect(coachTagOf({ tag, _score }).labelKey).toBe(labelKey)
})
