/*
 * Checks the order of the prompt's parts by their positions in the finished text.
 */
import { expect, test } from 'vitest'
import { buildClientEmailPrompt } from './buildClientEmailPrompt'

test('the language rule frames the prompt, and the notes stand unchanged before the accuracy rules', () => {
  // The quotes and `$&` would show any escaping, or a string replace that expands such patterns.
  const resolvedText = 'Firma "Rogalik": 50 000 zł za $& NNW'
  const langRule = '\n\nJĘZYK: polski.'
  const prompt = buildClientEmailPrompt({
    resolvedText,
    namesHint: 'Wykryte imiona: Ewa.',
    todayStr: 'środa',
    langRule,
  })

  expect(prompt).toMatch(/^JĘZYK: polski\.\n.*\nJĘZYK: polski\.$/s)
  const marks = ['TODAY IS: środa', `"${resolvedText}"`, 'imiona: Ewa.', 'OUTRANK STYLE', 'OTHER RULES:', 'RAW JSON']
  const places = marks.map((mark) => prompt.indexOf(mark))
  // A missing first mark, at -1, would still pass the order check.
  expect(places).not.toContain(-1)
  expect(places).toEqual(places.toSorted((a, b) => a - b))
})
