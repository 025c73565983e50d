import { expect, test } from 'vitest'
import { polishPlural, renderSafe, splitListText } from './textTools'

test.each([
  ['polisa', [1]],
  ['polisy', [2, 4, 22, 104]],
  ['polis', [0, 5, 12, 14, 21, 112]],
])('"%s" goes with %j', (form, counts) => {
  for (const count of counts) expect(polishPlural(count, 'polisa', 'polisy', 'polis')).toBe(form)
})

test('lists are cut without empty pieces', () => {
  expect(splitListText('PZU, Warta;\r\nPZU,')).toEqual(['PZU', 'Warta'])
})

test('zero is a value, the empty text is none', () => {
  expect([renderSafe(0), renderSafe(''), renderSafe(null, '—')]).toEqual([0, '---', '—'])
})
