import { expect, test } from 'vitest'
import { nextInTurn, readLeadDistribution } from './leadDistribution'

const uids = ['a', 'b', 'c']
const first = (count: number, stored: unknown, people = uids) =>
  Array.from({ length: count }, (_none, given) => nextInTurn(readLeadDistribution(stored), people, given)).join('')

test.each([
  ['in turn', { tryb: 'rotacja' }, 'abcabca'],
  ['by share, spread out', { tryb: 'wagi', wagi: { a: 2, b: 1 } }, 'abaabaa'],
  ['all to one', { tryb: 'agent', agentUid: 'b' }, 'bbbbbbb'],
  ['to nobody who has left', { tryb: 'agent', agentUid: 'x' }, ''],
  ['to the waiting room', { tryb: 'nonsense' }, ''],
  ['to nobody without shares', { tryb: 'wagi' }, ''],
])('leads go %s', (_how, stored, order) => {
  expect(first(7, stored)).toBe(order)
})
