import { expect, test } from 'vitest'
import { coverStates } from './coverStates'

test('a cover ends soon from 30 days before its last day, which still belongs to it', () => {
  // Half past one on the 15th in Warsaw.
  const now = new Date('2026-09-14T23:30:00Z')
  const ends = ['2026-09-13', '2026-09-14', '2026-10-14T22:00:00Z', '2026-10-15', '', '14.09.2026']
  const kinds = ['life', 'health', 'accident', 'motor', 'property', 'travel']
  const policies = ends.map((endDate, place) => ({ endDate, policyCategory: kinds[place] }))
  expect(coverStates({ policies }, now)).toEqual(['ended', 'ending', 'ending', 'running', 'open-ended', 'ending'])
})

test('a car’s cover without a last day is over once it is renewed', () => {
  const policies = ['2024-03-01', '2025-03-01'].map((startDate) => ({ policyCategory: 'motor', startDate }))
  expect(coverStates({ policies }, new Date('2026-01-15'))).toEqual(['ended', 'open-ended'])
})
