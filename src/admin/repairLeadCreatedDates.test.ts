import { expect, test } from 'vitest'
import { repairedDate } from './repairLeadCreatedDates'

const entry = (date: string, deleted = false) => ({ id: date, date, type: 'note' as const, content: '', deleted })
const history = [entry('2026-03-05T10:00:00.000Z'), entry('2026-03-01T10:00:00.000Z', true)]

test.each([
  ['half a day after its oldest entry', '2026-03-01T22:00:00.000Z', null],
  ['later than that', '2026-03-01T22:01:00.000Z', '2026-03-01T10:00:00.000Z'],
  ['on a day that nobody can read', 'wczoraj', null],
])('a client acquired %s', (_when, createdAt, repaired) => {
  expect(repairedDate({ createdAt, history })).toBe(repaired)
  expect(repairedDate({ createdAt, history: [] })).toBeNull()
})
