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

const saved = { agenci: { anna: 5000 }, biuro: 9000 }
const people = (anna: string, jan: string) => [
  { uid: 'anna', text: anna },
  { uid: 'jan', text: jan },
]

test.each([
  [
    'an emptied goal is removed, a missing one is not touched',
    people('', ''),
    '',
    saved,
    { agenci: { anna: null }, biuro: null },
  ],
  [
    'a hint is saved as it stands',
    people('5000', '2500'),
    '',
    { ...saved, biuro: null },
    { agenci: { anna: 5000, jan: 2500 } },
  ],
  ['one unreadable field holds all back', people('5000', 'x'), '9000', saved, null],
])('%s', (_name, typed, office, stored, changes) => expect(changedGoals(typed, office, stored)).toEqual(changes))
