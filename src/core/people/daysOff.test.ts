import { expect, test } from 'vitest'
import { daysOff } from './daysOff'

test.each([
  ['2026-03-02', '2026-03-06', '2026-03-06'],
  ['2026-03-02', '', '2026-03-02'],
  ['2026-03-05', '2026-03-02', '2026-03-05'],
])('away from %s, with the last day "%s": until %s', (od, end, to) => {
  expect(daysOff({ od, do: end })).toEqual({ from: od, to })
})
