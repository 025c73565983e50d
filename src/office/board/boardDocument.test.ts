/*
 * Checks who gets which board and which rights, how simultaneous edits merge, and where the caret
 * goes when others change the text. The cases run on plain values, without a database.
 */
import { expect, test } from 'vitest'
import { boardPathOf, canMoveTask, isBoardManager, mergeById } from './boardDocument'
import { caretAfter } from './useKeptCaret'

/**
 * An ordinary office member by default; each case overrides only what it is about.
 */
const user = (changes: object) => ({ uid: 'u1', email: 'jan@biuro.pl', role: 'Doradca', orgId: 'biuro', ...changes })

test.each([
  ['a member', user({}), 'biuro', false],
  ['a manager', user({ role: 'Manager Zespołu' }), 'biuro', true],
  ['who works alone', user({ orgId: 'individual' }), 'solo_u1', false],
  ['a super administrator', user({ email: 'owner@kelvo.example' }), 'dev_board_data', true],
])('%s has his board', (_who, person, id, isManager) => {
  // Only the last segment of the path is compared, which is the id of the board document.
  expect(boardPathOf(person).at(-1)).toBe(id)
  expect(isBoardManager(person)).toBe(isManager)
})

test('a member moves free cards and his own', () => {
  expect([null, 'u1', 'u2'].map((assignedToUid) => canMoveTask(user({}), { assignedToUid }))).toEqual([
    true,
    true,
    false,
  ])
})

/**
 * The shared starting point from which both sides depart in the next test.
 */
const before = [
  {
    id: 'a',
    title: 'A',
    items: [
      { id: '1', done: false },
      { id: '2', done: false },
    ],
  },
  { id: 'b', title: 'B', items: [] },
  { id: 'c', title: 'C', items: [] },
]

// Here point 1 is ticked, `c` deleted and `mine` added; there `a` is renamed, its points reordered
// and extended, `b` deleted and `theirs` added. The result follows their order, with `mine` last.
test('what two people change at once is all kept, down to the points of one list', () => {
  const mine = [
    {
      ...before[0],
      items: [
        { id: '1', done: true },
        { id: '2', done: false },
      ],
    },
    before[1],
    { id: 'mine', title: '', items: [] },
  ]
  const theirs = [
    {
      id: 'a',
      title: 'A2',
      items: [
        { id: '2', done: false },
        { id: '3', done: false },
        { id: '1', done: false },
      ],
    },
    before[2],
    { id: 'theirs', title: '', items: [] },
  ]
  expect(mergeById(before, mine, theirs)).toEqual([
    {
      id: 'a',
      title: 'A2',
      items: [
        { id: '2', done: false },
        { id: '3', done: false },
        { id: '1', done: true },
      ],
    },
    { id: 'theirs', title: '', items: [] },
    { id: 'mine', title: '', items: [] },
  ])
})

test('the lines that two people write in one note at once all stay, and a slow answer doubles none', () => {
  const notes = (content: string) => [{ id: 'n', content }]
  const merged = (mine: string, theirs: string) => mergeById(notes('OWU\n'), notes(mine), notes(theirs))
  expect(merged('OWU\nmine', 'OWU\ntheirs')).toEqual(notes('OWU\ntheirs\nmine'))
  // Their text is this side's own earlier save coming back, so it must not be added a second time.
  expect(merged('OWU\nmine, longer', 'OWU\nmine')).toEqual(notes('OWU\nmine, longer'))
})

test.each([
  ['below the line that is being typed', 'a|', 'a\nb', 'a|\nb'],
  ['above it', 'a|', 'b\na', 'b\na|'],
  ['in the line that was to be begun', 'a\n|', 'a\nb', 'a\nb|'],
])('the caret stays where others write %s', (_where, before, text, after) => {
  // The bar marks the caret: "a\n|" becomes the text "a\n" with the caret at 2, and the expected
  // "a\nb|" means 3.
  const caret = caretAfter(before.replace('|', ''), before.indexOf('|'), text)
  expect(`${text.slice(0, caret)}|${text.slice(caret)}`).toBe(after)
})
