import { expect, test } from 'vitest'
import type { SecretariatRequest } from '@/core/records/secretariat'
import { averageDelay, foundMatters } from './officeMatters'

const request = (question: string, status: string, createdAt: string, decidedAt: string | null = null) =>
  ({ question, status, createdAt, decidedAt }) as SecretariatRequest

test('the average answer leaves out what was withdrawn', () => {
  const decided = [
    request('a', 'approved', '2026-03-02T08:00:00Z', '2026-03-02T10:00:00Z'),
    request('b', 'rejected', '2026-03-02T08:00:00Z', '2026-03-02T08:30:00Z'),
    request('c', 'withdrawn', '2026-03-02T08:00:00Z', '2026-03-05T08:00:00Z'),
  ]
  expect(averageDelay(decided)).toBe('po 1 godz. 15 min')
  expect(averageDelay(decided.slice(2))).toBe('—')
  expect(averageDelay([request('d', 'approved', 'wczoraj', '2026-03-02T08:30:00Z'), ...decided])).toBe(
    'po 1 godz. 15 min',
  )
})

const matters = [
  request('Zniżka dla Nowaka', 'approved', '2026-03-05'),
  request('Termin u Nowaka', 'open', '2026-03-01'),
  request('Rabat', 'open', '2026-03-03'),
]

test.each([
  ['', false, ['Rabat', 'Termin u Nowaka', 'Zniżka dla Nowaka']],
  [' nOWAk ', false, ['Termin u Nowaka', 'Zniżka dla Nowaka']],
  ['nowak', true, ['Termin u Nowaka']],
])('what "%s" finds (only open: %s)', (search, onlyOpen, questions) => {
  const found = foundMatters(matters, { search, onlyOpen }, ({ question }) => [question])
  expect(found.map(({ question }) => question)).toEqual(questions)
})
