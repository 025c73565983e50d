/*
 * Checks that random ids keep their form and do not repeat, and that an id mixed from two others
 * is repeatable and distinct.
 */
import { expect, test } from 'vitest'
import { idFromBoth, losoweId32, newId, randomHexToken } from './ids'

test.each([
  [newId, /^[\da-f]{8}-[\da-f]{4}-4[\da-f]{3}-[89ab][\da-f]{3}-[\da-f]{12}$/],
  [losoweId32, /^[\da-z]{32}$/],
  [randomHexToken, /^[\da-f]{32}$/],
])('%o gives different ids of one form', (makeId, form) => {
  const ids = new Set(Array.from({ length: 200 }, makeId))
  // The set has already dropped repeats, so 200 matches prove both form and difference.
  expect([...ids].filter((id) => form.test(id))).toHaveLength(200)
})

test('an id made from two others is theirs alone, also where one of them was made so', () => {
  const [one, other, later] = [newId(), newId(), newId()]
  const made = idFromBoth(later, one)
  expect(idFromBoth(later, one)).toBe(made)
  // `p1` is shorter than the id: digits past its end stay unchanged, and `p2` yields another id
  // through its second character alone.
  const all = [one, other, later, made, idFromBoth(later, other), idFromBoth(newId(), made), idFromBoth(later, 'p1')]
  expect(new Set([...all, idFromBoth(later, 'p2')]).size).toBe(all.length + 1)
  expect(made).toHaveLength(one.length)
})
