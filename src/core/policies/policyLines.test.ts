import { expect, test } from 'vitest'
import { getPolicyLines, matchesPolicyCategoryFilter } from './policyLines'
import type { Lead } from '../records/lead'

const now = new Date('2026-03-20T12:00:00Z')

test.each<[Partial<Lead>, string[]]>([
  [{ status: 'Nowy' }, []],
  [{ status: 'Polisa sprzedana' }, ['life 1 true']],
  [{ status: 'Polisa sprzedana', clientType: 'Instytucja' }, ['group 1 true']],
  [
    {
      policies: [
        { policyCategory: 'motor', endDate: '2026-03-19' },
        {},
        { policyCategory: 'xyz', policyStatus: 'resignation' },
      ],
    },
    ['life 2 true', 'motor 1 false'],
  ],
  [{ policyCategories: ['travel'], activePolicy: {} }, ['travel 1 true']],
])('%j has the lines %j', (lead, lines) => {
  expect(getPolicyLines(lead, now).map(({ id, count, active }) => `${id} ${count} ${active}`)).toEqual(lines)
})

test('the filter looks at active lines, and never matches a lead without any', () => {
  const matches = (policies: Lead['policies']) =>
    matchesPolicyCategoryFilter({ policies }, { motor: 'has', life: 'missing' }, now)
  expect(matches([{ policyCategory: 'motor' }, { policyStatus: 'resignation' }])).toBe(true)
  expect(matches([{ policyCategory: 'motor' }, {}])).toBe(false)
  expect(matchesPolicyCategoryFilter({}, { life: 'missing' }, now)).toBe(false)
})
