import { expect, test } from 'vitest'
import { boardPathOf, canMoveTask, isBoardManager, mergeById } from './boardDocument'

const user = (changes: object) => ({ uid: 'u1', email: 'jan@biuro.pl', role: 'Doradca', orgId: 'biuro', ...changes })

test.each([
  ['a member', user({}), 'biuro', false],
  ['a manager', user({ role: 'Manager Zespołu' }), 'biuro', true],
  ['who works alone', user({ orgId: 'individual' }), 'solo_u1', false],
  ['a super administrator', user({ email: 'owner@kelvo.example' }), 'dev_board_data', true],
])('%s has his board', (_who, person, id, isManager) => {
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
