/*
 * Pins the edges of hint parsing, of spotting a question and of recognising a hint that is being
 * read out.
 */
import { expect, test } from 'vitest'
import { isQuestion, parseHintBlocks, repeatsReadAloud, stripHintLabels } from './hintText'

// A label with nothing after it gives no block, and a label in small letters is no label, so that
// whole hint stays plain.
test.each<[string, [string, string][]]>([
  [
    'UWAGA: Pokaż ekran.\nPRZECZYTAJ: To działa od jutra.',
    [
      ['uwaga', 'Pokaż ekran.'],
      ['przeczytaj', 'To działa od jutra.'],
    ],
  ],
  ['Wstęp UWAGA: krótko', [['uwaga', 'krótko']]],
  ['UWAGA: ', []],
  ['Uwaga: ton', [['plain', 'Uwaga: ton']]],
])('%j', (hint, blocks) => {
  expect(parseHintBlocks(hint).map(({ type, text }) => [type, text])).toEqual(blocks)
})

test('a saved hint keeps its words and loses its labels', () => {
  expect(stripHintLabels('Wstęp UWAGA:\n krótko')).toBe('Wstęp krótko')
})

// The last two only begin like a question word or a topic word; those match whole.
test.each([
  ['ile to kosztuje', true],
  ['a cena', true],
  ['czyli dobrze', false],
  ['cenowy', false],
])('"%s" is a question: %s', (text, isOne) => {
  expect(isQuestion(text)).toBe(isOne)
})

// Words of up to three letters do not count. The first fragment has five that do, all of them in
// the hint; the third has four, one too few to judge. "RÓB:" is no label, so the last hint holds
// nothing to be read out.
test('reading a hint aloud is nothing new', () => {
  const hints = ['UWAGA: nic\nPRZECZYTAJ: Pokażę Panu jeden zwykły dzień pracy agenta.']
  expect(repeatsReadAloud('pokażę panu jeden zwykły dzień', hints)).toBe(true)
  expect(repeatsReadAloud('mamy trzydziestu agentów oraz dwa oddziały', hints)).toBe(false)
  expect(repeatsReadAloud('pokażę panu jeden dzień', hints)).toBe(false)
  expect(repeatsReadAloud('pokażę panu jeden zwykły dzień', ['RÓB: pokażę panu jeden zwykły dzień'])).toBe(false)
})
