import { expect, test } from 'vitest'
import { losoweId32, newId, randomHexToken } from './ids'

test.each([
  [newId, /^[\da-f]{8}-[\da-f]{4}-4[\da-f]{3}-[89ab][\da-f]{3}-[\da-f]{12}$/],
  [losoweId32, /^[\da-z]{32}$/],
  [randomHexToken, /^[\da-f]{32}$/],
])('%o gives different ids of one form', (makeId, form) => {
  const ids = new Set(Array.from({ length: 200 }, makeId))
  expect([...ids].filter((id) => form.test(id))).toHaveLength(200)
})
