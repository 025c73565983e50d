/*
 * Checks finished prompt strings without calling a model. Where the result depends on the day, a
 * fixed Sunday is passed in, so that week tables and day counts can be compared with literal
 * dates. Several tests check what must stay out of a prompt as well as what must be in it.
 */
import { expect, test } from 'vitest'
import { makeHistoryEntry } from '@/core/leads/leadHistory'
import { addCatalogue } from '@/core/texts/text'
import { leadSummaryPrompt } from './leadSummaryPrompt'
import { lifeFactsPrompt } from './lifeFactsPrompt'
import { noteAnalysisPrompt } from './noteAnalysisPrompt'
import { noteTasksPrompt } from './noteTasksPrompt'

const anna = { name: 'Anna', language: 'pl' } as const
/**
 * Without a zone the string is read as local time, so 09:05 is expected wherever the tests run.
 */
const sunday = new Date('2026-03-08T09:05')

test('a Sunday belongs to the week that is ending', () => {
  // Splitting at the second heading lets each week be checked by itself. The `s` flag in the
  // patterns lets `.*` cross the line breaks between Monday and Sunday.
  const [thisWeek, nextWeek] = noteAnalysisPrompt('notatka', {}, false, sunday).split('PRZYSZŁY TYDZIEŃ')
  expect(thisWeek).toMatch(/poniedziałek: 2026-03-02.*niedziela: 2026-03-08/s)
  expect(nextWeek).toMatch(/poniedziałek: 2026-03-09.*niedziela: 2026-03-15/s)
  expect(noteTasksPrompt('Kawa 15:00', sunday)).toContain('2026-03-08 (niedziela), godzina 09:05')
})

test('the analysis gets the open meetings and nothing else of the card', () => {
  // The completed meeting must be left out altogether, and the open one must lose its `user`.
  const meetings = [
    { id: 'open-one', topic: 'Telefon', user: 'anna@kelvo.example' },
    { id: 'done-one', completed: true },
  ]
  const prompt = noteAnalysisPrompt('notatka', { name: 'Jan Sobol', phone: '601234567', meetings }, false)
  expect(prompt).toContain('open-one')
  expect(prompt).not.toMatch(/done-one|Sobol|601234567|anna@/)
})

test('only a dictated note may be rewritten', () => {
  expect(noteAnalysisPrompt('notatka', {}, false)).toMatch(/słowo w słowo/)
  expect(noteAnalysisPrompt('notatka', {}, true)).not.toMatch(/słowo w słowo/)
})

test('life facts are asked for without health data, and with at most 40 known ones', () => {
  // The closing bracket expected after "fakt-40" shows that it ends the list, so the null and the
  // 7 are dropped before the limit of 40 is applied. Had they been counted, the list would end at
  // "fakt-38".
  const known = [null, 7, ...Array.from({ length: 50 }, (_, n) => `fakt-${n + 1}`)]
  const prompt = lifeFactsPrompt('Klient ma cukrzycę i córkę Zosię', known, '2026-03-08')
  expect(prompt).toContain('Klient ma [dane wrażliwe ukryte] i córkę Zosię')
  expect(prompt).toContain('"fakt-40"]')
  expect(prompt).not.toContain('cukrzyc')
})

test('the summary gets the last 20 entries, and a system entry is no contact', () => {
  const on = (day: string) => new Date(`${day}T08:00`)
  // The last 20 entries are wpis-11 to wpis-29, which makes 19, and the system entry. The deleted
  // one takes no place, so wpis-10 must be missing.
  const history = [
    ...Array.from({ length: 30 }, (_, n) => makeHistoryEntry('note', `wpis-${n}.`, '', on('2026-03-01'))),
    { ...makeHistoryEntry('note', 'usunięty', '', on('2026-03-06')), deleted: true },
    makeHistoryEntry('system', 'import', '', on('2026-03-07')),
  ]
  const prompt = leadSummaryPrompt({ history, meetings: [{ id: 'm', date: '2026-03-08' }] }, anna, sunday)
  expect(prompt).toMatch(/wpis-11\..*\[2026-03-07 \| system\]: import/s)
  // Counted from the notes of 1 March to Sunday the 8th. Had the system entry of the 7th counted
  // as contact, the result would be one day.
  expect(prompt).toContain('7 dni temu (2026-03-01)')
  expect(prompt).not.toMatch(/wpis-10\.|usunięty|ZALEGŁ/)
})

test('the summary of an empty card says what is missing, and names a forgotten task', () => {
  // The task was due at 10:00 on the day before the fixed Sunday and isn't completed, so it must
  // be marked as overdue.
  const meetings = [{ id: 'm', date: '2026-03-07', time: '10:00', topic: 'Telefon' }]
  const prompt = leadSummaryPrompt({ meetings }, anna, sunday)
  expect(prompt).toMatch(/Brak kontaktu w historii.*Brak historii kontaktu.*\[ZALEGŁA — 2026-03-07 10:00\] Telefon/s)
  expect(prompt).not.toMatch(/undefined|EXCEPTION/)
})

test("the SMS of the summary is worded in the adviser's language and signed by him", () => {
  // Gives "cz" an instruction of its own to look up. The `$` in the pattern below requires that
  // sentence to end the prompt.
  addCatalogue('cz', { './ai.json': { languageInstruction: 'Odpovídejte výhradně v češtině.' } })
  const prompt = leadSummaryPrompt({}, { name: 'Jan Novák', language: 'cz' }, sunday)
  expect(prompt).toMatch(/podpisem: Jan Novák.*Odpowiadaj.*"draft_sms" goes to the client.*v češtině\.$/s)
})
