/*
 * Checks the trainer's texts by their skeleton, not their wording: item codes are pulled out of a
 * text and compared, in order, with a generated list. The first tests cover the choice of language
 * and the pieces cut from the Polish text. The last one runs over the other language files, so a
 * new one is tested as soon as it exists.
 */
import { expect, test } from 'vitest'
import { czesciWiedzyTrenera, stylTrenera, zasadyPrawdyTrenera } from './polishParts'
import { getTrainerKnowledge } from './trainerKnowledge'

/**
 * Only a code at the start of a line and followed by a full stop and a space counts: "P1. EMÓCIA"
 * gives "P1", while a mention within a sentence gives nothing. Without a match the result is an
 * empty list, not null.
 */
const codesIn = (text: string) => text.match(/^[A-Z]\d+(?=\. )/gm) ?? []
/**
 * Both ends are included: `codes('O', 7, 0)` has length 7 - 0 + 1 = 8 and runs from O0 to O7.
 */
const codes = (letter: string, last: number, first = 1) =>
  Array.from({ length: last - first + 1 }, (_, place) => letter + (first + place))

// Only `undefined` brings in the Polish default. An empty string looks up `./.ts`, finds nothing
// and ends in English, as does a code without a file.
test.each([
  [undefined, 'CZĘŚĆ 12:'],
  ['en', 'PART 9:'],
  ['pt', 'PART 9:'],
  ['', 'PART 9:'],
])('the language %j gets the text with "%s"', async (language, heading) => {
  expect(await getTrainerKnowledge(language)).toContain(heading)
})

// The order asked for is the order returned: parts 10 and 5 must give the U items before the S
// items.
test.each([
  [[1], codes('F', 5)],
  [[6], codes('O', 7, 0)],
  [[12], codes('T', 17)],
  [
    [10, 5],
    [...codes('U', 5), ...codes('S', 11)],
  ],
  [
    [7, 13, 8, 9],
    [...codes('N', 6), ...codes('Z', 7), ...codes('A', 10)],
  ],
])('the parts %j come whole, in that order and with nothing else', (numbers, items) => {
  const text = czesciWiedzyTrenera(...numbers)
  expect(codesIn(text)).toEqual(items)
  // The `s` flag lets the dot cross line breaks, so this looks at the two ends of the whole cut: a
  // heading first, no blank space last.
  expect(text).toMatch(/^CZĘŚĆ.*\S$/s)
  expect(text).not.toContain('\n\n\n')
})

test('the two blocks of rules are cut whole', () => {
  expect(codesIn(zasadyPrawdyTrenera)).toEqual(codes('P', 4))
  expect(codesIn(stylTrenera)).toEqual(codes('W', 7))
})

/**
 * Two question marks match names of exactly two characters, which keeps `polishParts` and the
 * tests out of the glob.
 */
const texts = import.meta.glob<string>('./??.ts', { import: 'default', eager: true })
const opening = [...codes('F', 5), ...codes('P', 7)]
const market = codes('R', 6)
const nineParts = [
  ...opening,
  ...codes('D', 5),
  ...codes('S', 5),
  ...codes('O', 5),
  ...codes('A', 5),
  ...codes('Z', 6),
  ...market,
]
const fiveParts = [...opening, ...codes('D', 5), ...market]
const fourParts = [...codes('F', 5), ...codes('P', 5), ...market]
/**
 * Languages with fewer coded items are listed here; one that is absent is held to the full set of
 * nine parts.
 */
const shorter: Record<string, string[]> = { bg: fiveParts, es: fiveParts, el: fourParts, it: fourParts, tr: fourParts }

// A Cyrillic or Greek letter that looks like the Latin one fails here too.
test.each(Object.entries(texts).filter(([file]) => file !== './pl.ts'))('%s has its items and blocks', (file, text) => {
  // `./tr.ts` cut from 2 to 4 gives "tr", the key into `shorter`.
  expect(codesIn(text)).toEqual(shorter[file.slice(2, 4)] ?? nineParts)
  // The text opens with one line break and its title line, then a blank line, and ends in exactly
  // one line break.
  expect(text).toMatch(/^\nKELVO — .*\n\n[^]*\S\n$/)
  expect(text).not.toMatch(/[ \t]\n|\n\n\n/)
})
