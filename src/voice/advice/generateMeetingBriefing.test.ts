/*
 * Checks the meeting briefing from both ends: what the prompt says about a client and what becomes
 * of the model's answer. Tests of wording build the prompt directly for a fixed day, while those
 * on privacy and on reading the answer run the whole request against a fake server. The reading of
 * facts from free text is tested by itself.
 */
import { afterEach, expect, test, vi } from 'vitest'
import type { HistoryEntry, Lead } from '@/core/records/lead'
import { fakeServer, modelSays } from '@/platform/fakeDevice'
import { briefingFacts, factsInNotes } from './briefingFacts'
import { generateMeetingBriefing } from './generateMeetingBriefing'
import { meetingBriefingPrompt } from '../prompts/meetingBriefingPrompt'

vi.mock('@/platform/accounts/currentAccount', () => ({ idToken: async () => 'token' }))
afterEach(() => vi.unstubAllGlobals())

const now = new Date('2026-03-20T10:00:00Z')
/**
 * The default date is the same day as `now`, so a note without a date means contact today.
 */
const note = (content: string, date = '2026-03-20'): HistoryEntry => ({ id: content, type: 'note', content, date })
/**
 * The company name contains the person's name, so the two must be told apart: hiding the person
 * first would leave half of the company name in the prompt.
 */
const company = {
  name: 'Jan Kos',
  companyName: 'Studio "Kreska" Jan Kos',
  nip: '6770065406',
  clientType: 'Instytucja',
} as const

/**
 * Skips the request, so what it returns still holds whatever identity the fields carry.
 */
function promptFor(fields: Partial<Lead>, topic = 'Spotkanie', notes = '') {
  const lead = { id: 'l', ...fields }
  return meetingBriefingPrompt(lead, { id: 'm', topic, notes }, briefingFacts(lead, now), '\nWIEDZA\n')
}

/**
 * Reads the JSON sample at the end of the prompt, up to the last brace. It must be valid JSON, or
 * the tests that use it fail on parsing.
 */
const templateOf = (prompt: string) => JSON.parse(/ZWRÓĆ TYLKO JSON:\n(.*\})/s.exec(prompt)![1])

test('neither identity nor illness reaches the model, wherever they were written', async () => {
  // One sentence with every kind of secret, planted in the history, an old meeting's outcome, a
  // profile fact, and the topic and notes of the new meeting.
  const secret = `Jan Kos, ${company.companyName}, tel. 601234567, ma cukrzycę`
  const client: Lead = {
    id: 'l',
    ...company,
    history: [
      note(`Notatka: ${secret}`),
      { ...note('Usunięta notatka, dość długa, by się liczyła w historii'), deleted: true },
    ],
    meetings: [{ id: 'old', completed: true, outcome: `Wynik: ${secret}` }],
    lifeProfile: { facts: [{ id: 'f', type: 'child', group: 'family', label: `Fakt: ${secret}` }] },
  }
  const fetch = fakeServer(modelSays('{}'))
  await generateMeetingBriefing(client, { id: 'm', topic: secret, notes: secret })
  const prompt = JSON.parse(String(fetch.mock.calls[0][1].body)).geminiPayload.contents[0].parts[0].text
  // 'Usunięta' stands for the deleted note, which must not be sent at all, hidden or not.
  expect(prompt).not.toMatch(/Jan |Kreska|6770065406|601234567|cukrzyc|Usunięta/)
  for (const place of ['Notatka', 'Wynik', 'Fakt']) {
    expect(prompt).toContain(`${place}: [[OSOBA_1]], [[FIRMA_1]], tel. [[TELEFON_1]], ma [dane wrażliwe ukryte]`)
  }
})

test('the history is counted by entries and measured in days', () => {
  // Gaps of 3 and 12 days average 7.5, shown as 8. The first note holds two phrases for an
  // unanswered call yet counts once.
  const history = [note('Nie odebrał, poczta głosowa', '2026-03-05'), note('Oddzwoni', '2026-03-08'), note('Nie teraz')]
  const prompt = promptFor({ history, policyType: 'Na życie' })
  expect(prompt).toContain('Pierwszy kontakt: 5.03.2026 (15 dni temu). Ostatni kontakt: dzisiaj.')
  expect(prompt).toContain('Średni odstęp między kontaktami: 8 dni.')
  expect(prompt).toContain('• Nieodebrane telefony: 1\n• Deklaracje oddzwonienia: 1\n• Odkładanie decyzji: 1')
  expect(prompt).toContain('5/10 — LETNI')
  expect(prompt).toContain('═══ KONTEKST PRODUKTOWY ═══\nŻYCIE')
  // A message sent by the system is no contact: though dated today, it leaves the last contact at
  // 8 March, 12 days ago.
  const automatic = { ...note('Życzenia wysłane przez system'), what: ['auto' as const] }
  expect(promptFor({ history: [history[1], automatic] })).toContain('Ostatni kontakt: 12 dni temu.')
  expect(promptFor({})).toMatch(/5\/10.*Brak historii kontaktów/s)
  expect(promptFor({})).not.toContain('KONTEKST PRODUKTOWY')
})

test.each([
  ['Telefon/Spotkanie', 'call_goal'],
  ['Podpisanie polisy', 'signing_checklist'],
  ['Email/Oferta', 'offer_focus'],
  ['Spotkanie u klienta', 'meeting_goal'],
])('"%s" asks for %s', (topic, key) => {
  // The third key is the one that changes with the kind of event, so its position matters here.
  expect(Object.keys(templateOf(promptFor({}, topic)))[2]).toBe(key)
})

// An empty history scores 5, and one 'Nie teraz' takes it to 4. That is still labelled warm, but
// the sample already has null for closing and cross-selling.
test('at 4 points the tone is warm, yet nothing is closed or added', () => {
  const prompt = promptFor({ history: [note('Nie teraz')] })
  expect(prompt).toMatch(/4\/10 — LETNI.*4\/10 — ZIMNY LEAD/s)
  expect(templateOf(prompt)).toMatchObject({ closing_move: null, cross_sell_hint: null })
  expect(templateOf(promptFor({})).closing_move).not.toBeNull()
})

// Expected facts follow the order of the code: budget, sum, birth, family. The last row guards
// against words that merely begin like 'żona' or 'syn'.
test.each([
  ['chce składkę do 300 zł', ['Budżet składki: do 300 zł']],
  ['maksymalnie 300 zł', ['Budżet składki: do 300']],
  ['suma ubezpieczenia 500 tys.', ['Suma ubezpieczenia: 500 tys. zł']],
  ['suma ubezpieczenia 300 000 zł', ['Suma ubezpieczenia: 300 000 zł']],
  ['myśli o 1,5 mln', ['Suma ubezpieczenia: 1,5 mln zł']],
  ['Syn urodził się 3 maja 2020', ['urodził się 3 maja 2020', 'Ma dzieci']],
  ['z Żoną spłacają kredyty hipoteczne', ['Ma żonę', 'Ma kredyt hipoteczny']],
  ['żonaty, dzwoniła synowa', []],
])('"%s" gives the facts %j', (text, facts) => {
  expect(factsInNotes(text)).toEqual(facts)
})

test('the answer gets the identity back and loses what no screen could show', async () => {
  // An object where text belongs, the word 'null' and a null list item must all vanish, and the
  // spaced dash becomes a comma.
  const answer = {
    trainer_assessment: '[[FIRMA_1]] — stały klient',
    red_flag: { a: 1 },
    pattern_alert: 'null',
    talking_points: ['[[OSOBA_1]]', null],
  }
  fakeServer(modelSays(JSON.stringify(answer)))
  // Without a topic the kind is a meeting, and a missing checklist arrives as an empty list.
  expect((await generateMeetingBriefing({ id: 'l', ...company }, { id: 'm' })).answer).toEqual({
    trainer_assessment: 'Studio "Kreska" Jan Kos, stały klient',
    talking_points: ['Jan Kos'],
    signing_checklist: [],
    _eventType: 'meeting',
    _healthScore: 5,
  })
})
