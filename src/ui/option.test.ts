import { expect, test } from 'vitest'
import { toldApart } from './option'

test('only namesakes bear their hint in the label', () => {
  const option = (value: string, label: string) => ({ value, label, hint: value })
  const told = toldApart([option('a', 'Lipowa'), option('b', 'Polna'), option('c', 'Lipowa'), option('d', 'Lipowa')])
  expect(told.map(({ label }) => label)).toEqual(['Lipowa (a)', 'Polna', 'Lipowa (c)', 'Lipowa (d)'])
})
