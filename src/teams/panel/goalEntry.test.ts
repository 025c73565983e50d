import { expect, test } from 'vitest'
import { changedGoals, odczytajCel } from './goalEntry'

test.each([
  ['12 500 zł', 12_500],
  ['12.500', 12_500],
  ['1,5', 2],
  ['-300', undefined],
  [' ', null],
  ['dużo', undefined],
])('a goal typed as %j', (text, goal) => expect(odczytajCel(text)).toBe(goal))

const saved = { agenci: { anna: 5000 }, wlasne: [], biuro: 9000 }
const people = (anna: string, jan: string) => [
  { uid: 'anna', text: anna, podpowiedzCelu: 5000 },
  { uid: 'jan', text: jan, podpowiedzCelu: null },
]

test.each([
  [
    "an emptied goal stays empty, a missing one is not touched, the office's goes",
    people('', ''),
    '',
    saved,
    { agenci: { anna: 0 }, biuro: null },
  ],
  ['a hint is saved as it stands', people('5000', '2500'), '', { ...saved, biuro: null }, { agenci: { jan: 2500 } }],
  [
    'an emptied hint stays empty too',
    people('', ''),
    '9000',
    { agenci: {}, wlasne: [], biuro: 9000 },
    { agenci: { anna: 0 } },
  ],
  [
    'nothing that stands already is written',
    people('', ''),
    '',
    { agenci: { anna: 0 }, wlasne: ['anna'], biuro: null },
    { agenci: {} },
  ],
  [
    'what she has set for herself is approved',
    people('5000', ''),
    '9000',
    { ...saved, wlasne: ['anna'] },
    { agenci: { anna: 5000 } },
  ],
  ['one unreadable field holds all back', people('5000', 'x'), '9000', saved, null],
])('%s', (_name, typed, office, stored, changes) => expect(changedGoals(typed, office, stored)).toEqual(changes))
