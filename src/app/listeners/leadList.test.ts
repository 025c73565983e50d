import { expect, test } from 'vitest'
import type { LeadIndexRecord } from '@/core/records/lead'
import type { RecordChange } from '@/platform/database'
import { applyLeadChanges } from './leadList'

type Change = RecordChange<LeadIndexRecord>

const change = (kind: Change['kind'], id: string, fields: Partial<LeadIndexRecord> = {}): Change => ({
  kind,
  record: { id, deleted: false, ...fields },
})

const first = applyLeadChanges(
  [],
  [
    change('added', 'no date at all', { createdAt: 'wczoraj' }),
    change('added', 'january', { createdAt: '2026-01-10T08:00:00Z' }),
    change('added', 'march', { dateAdded: '2026-03-10T08:00:00Z' }),
    change('added', 'hidden', { isSystemHidden: true }),
    change('added', 'just now'),
  ],
)

test('the list is newest first and leaves out what is hidden', () => {
  expect(first.map(({ lead }) => lead.id)).toEqual(['just now', 'march', 'january', 'no date at all'])
})

test('a change touches its own lead only', () => {
  const next = applyLeadChanges(first, [
    change('removed', 'just now'),
    change('modified', 'march', { isSystemHidden: true }),
    change('modified', 'hidden', { createdAt: '2025-12-01T08:00:00Z' }),
  ])
  expect(next.map(({ lead }) => lead.id)).toEqual(['january', 'hidden', 'no date at all'])
  expect(next[0].lead).toBe(first[2].lead)
})
