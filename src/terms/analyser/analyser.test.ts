/*
 * Pins down the text handling around the analyser: which words and intents a question yields, how
 * passages score against it, how a model's reply is read, and how texts are joined and split. The
 * expected values are exact, including word order and points, so a change to a word list or a
 * weight shows up here even when it is intended.
 */
import { expect, test } from 'vitest'
import { asText, readAnswer } from './askAnalyzerAi'
import { buildSearchTerms, detectQuestionIntent, legalSearchTerms } from './questionWords'
import { productsIn } from './productsIn'
import { scoreOwuChunk } from './scoreOwuChunk'
import { joinBlocks } from './searchTerms'

const asked = 'Jaka jest karencja na nowotwór?'

test.each([
  [
    asked,
    ['waiting', 'cancer'],
    '24 12 oczekiwan carcinoma karencja nowotwor oczekiwa miesiace carcinom przerzut inwazyjn karencj',
  ],
  [
    'Wyłączenia przy 24mies karencji',
    ['waiting', 'exclusions'],
    '24 12 wylaczenia oczekiwan wylaczen karencji oczekiwa miesiace wylacze karencj oczekiw miesiac',
  ],
  ['Jakie choroby są objęte?', ['catalog'], 'choroby chorob objete jakie'],
])('%s', (question, flags, firstWords) => {
  const intent = detectQuestionIntent(question)
  expect(Object.entries(intent).flatMap(([flag, isSet]) => (isSet ? [flag] : []))).toEqual(flags)
  // Words under three characters are dropped unless they are numbers, so "24" and "12" stay.
  const words = buildSearchTerms(question).filter((word) => word.length >= 3 || /^\d+$/.test(word))
  expect(words.slice(0, 12).join(' ')).toBe(firstWords)
})

test('46 words are looked for in the passages', () => {
  expect(buildSearchTerms(asked)).toHaveLength(46)
  // The short words and "OC" are gone, and "mieć" has lost its accent.
  expect(legalSearchTerms('Czy agent musi mieć OC, gdy nie ma umowy?')).toEqual(['agent', 'musi', 'miec', 'umowy'])
})

const waiting = 'okres karencji wynosi 24 miesiace dla nowotworu zlosliwego'

// The mention of a child costs 8 points here, 188 against 180, and the score of the third passage
// is 0. A chunk without any text scores 0 instead of failing.
test.each([
  [asked, { norm: waiting, anchors: ['waiting_period' as const] }, 188],
  [asked, { norm: `${waiting} u dziecka`, anchors: ['waiting_period' as const] }, 180],
  ['Jakie choroby są objęte?', { norm: 'choroby u dzieci' }, 0],
  [asked, {}, 0],
])('%s, in %j: %i points', (question, chunk, points) => {
  expect(scoreOwuChunk(chunk, buildSearchTerms(question), question)).toBe(points)
})

test('whatever a model answers becomes text, or no answer', () => {
  expect(readAnswer('Oto odpowiedź: ```json\n{"answer":"Tak"}\n``` Pozdrawiam')).toEqual({ answer: 'Tak' })
  // An array is valid JSON but not an answer object, so it gives null like plain prose.
  expect([readAnswer(''), readAnswer('Nie wiem'), readAnswer('[1]')]).toEqual([null, null, null])
  expect(asText({ Wykaz: ['zawał', { udar: 50 }], Uwagi: null })).toBe('Wykaz: zawał\nudar: 50\nUwagi: ')
})

// "one " and "two " make 8 of 9 characters, and "longer " would make 15. The "x" would still fit,
// but joining stops at the first block that does not; the trailing space is cut.
test('a text ends before the block that is too long for it', () => {
  expect(joinBlocks(['one ', 'two ', 'longer ', 'x'], 9)).toBe('one two')
})

/**
 * The dashes inside table rows must not split the text. A separate "---" does, and an empty second
 * half is dropped.
 */
const table = '| Świadczenie | Suma |\n|---|---|\n| Zgon | 100 000 |\n| --- | :---: |\n| Szpital | 200 |'
test.each([
  [table, [table]],
  [`A\n${table}\n---\nB`, [`A\n${table}\n`, '\nB']],
  ['PZU ma więcej --- Warta mniej', ['PZU ma więcej ', ' Warta mniej']],
  ['Tylko jeden\n---\n', ['Tylko jeden\n']],
])('the details %j tell of %j', (text, products) => {
  expect(productsIn(text)).toEqual(products)
})
