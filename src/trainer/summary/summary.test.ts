/*
 * Checks the pure text steps around a summary, without a model: matching quotes, splitting off the
 * training and cutting the calendar text to its limit.
 */
import { expect, test } from 'vitest'
import { quoteFoundInTranscript, quoteWords, verifyQuotes } from './quoteCheck'
import { calendarTextForSummary, splitSummaryAtTraining } from './summaryParts'

const said = quoteWords('Boję się, że żona zostanie z kredytem sama. Rata to dwa tysiące.')

// Six words need five matches (0.8 × 6, rounded up), while two words need both. Each word is
// sought among the next three of the transcript, so "rata tysiące" passes over "to dwa", but the
// reversed order fails.
test.each([
  ['boję się że żona zostanie sama', true],
  ['żona zostanie z naszym kredytem sama', true],
  ['rata tysiące', true],
  ['tysiące rata', false],
  ['żona zostanie bez pieniędzy i domu', false],
])('«%s» was said: %s', (quote, isSaid) => {
  expect(quoteFoundInTranscript(quote, said)).toBe(isSaid)
})

test('a quote that nobody said is marked as a paraphrase', () => {
  expect(verifyQuotes('Klient: «Rata to dwa tysiące», «za drogo»', 'Rata to dwa tysiące.', '(parafraza)')).toEqual({
    tekst: 'Klient: „Rata to dwa tysiące”, „za drogo” *(parafraza)*',
    potwierdzone: 1,
    niepotwierdzone: 1,
  })
})

// With the marker, without it, and with no training at all. In the second row "🎯 Potrzeby" stays
// on the card, since only "🎯 Jedna rzecz" counts as a training heading.
test.each([
  ['## 📋 A\n=== TRENING ===\n## 📊 B', '## 📋 A', '## 📊 B'],
  ['## 🎯 Potrzeby\n## 🔧 Do poprawy\n## 🎯 Jedna rzecz', '## 🎯 Potrzeby', '## 🔧 Do poprawy\n## 🎯 Jedna rzecz'],
  ['## 🎯 Potrzeby', '## 🎯 Potrzeby', ''],
])('the training never reaches the card: %j', (text, karta, trening) => {
  expect(splitSummaryAtTraining(text)).toEqual({ karta, trening })
})

test('the calendar is filled from the notes and the end of a long talk', () => {
  // 15,000 characters against a limit of 12,000. Without notes the start is kept; with them the
  // last 3000 stay whole and the notes are cut to 8900, which leaves 100 for the headings.
  const talk = `${'a'.repeat(12_000)}${'z'.repeat(3000)}`
  expect(calendarTextForSummary(talk, [])).toBe('a'.repeat(12_000))
  const text = calendarTextForSummary(talk, ['termin w czwartek', 'b'.repeat(20_000)])
  expect(text).toContain('[Część 1/2]\ntermin w czwartek')
  expect(text).toMatch(/z{3000}$/)
  expect(text.length).toBeLessThanOrEqual(12_000)
})
