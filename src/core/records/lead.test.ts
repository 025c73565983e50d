import { expect, test } from 'vitest'
import { ServerTime } from '../database/documents'
import { toListLead, withLeadDefaults } from './lead'

test('a bare record is listed as new, dated now and with empty lists', () => {
  const now = new Date('2026-03-20T12:00:00Z')
  expect(toListLead({ id: 'a', deleted: false }, now)).toMatchObject({
    status: 'Nowy',
    createdAt: now.toISOString(),
    agentEmail: '',
    history: [],
    meetings: [],
    _fromIndex: true,
  })
})

test('an older server time becomes ISO text', () => {
  expect(withLeadDefaults({ id: 'a', dateAdded: new ServerTime(86_400_000) }).createdAt).toBe(
    '1970-01-02T00:00:00.000Z',
  )
})
