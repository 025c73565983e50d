/*
 * Runs typed and dictated names against one small list of options.
 */
import { expect, test } from 'vitest'
import { dopasujOpcjeDoTekstu, filtrujOpcje } from './nameSearch'

const options = [
  { label: 'STU Ergo Hestia' },
  { label: 'Ergo Hestia' },
  { label: 'NN', search: 'nationale nederlanden' },
  { label: 'Ochrona+' },
  { label: 'Ochrona Łódź' },
]
const labels = (found: { label: string }[]) => found.map(({ label }) => label)

// A label beginning with the typed text comes first, though it is second in the list.
test.each([
  ['ergo', ['Ergo Hestia', 'STU Ergo Hestia']],
  ['neder', ['NN']],
  ['lodz ochrona', ['Ochrona Łódź']],
  ['ochrona+', ['Ochrona+']],
  [' ', labels(options)],
])('"%s" finds %j', (typed, found) => expect(labels(filtrujOpcje(options, typed))).toEqual(found))

// Where two labels score the same, the earlier wins. Generic words leave no token to compare, and
// one token shared out of three is under the half required.
test.each([
  ['nn', 'NN'],
  ['ubezpieczenie w hestii', 'STU Ergo Hestia'],
  ['umowa dodatkowa', undefined],
  ['ochrona jutra i rodziny', undefined],
])('"%s", dictated, means %s', (spoken, label) => expect(dopasujOpcjeDoTekstu(options, spoken)?.label).toBe(label))
