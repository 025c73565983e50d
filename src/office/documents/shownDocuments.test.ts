import { expect, test } from 'vitest'
import type { Stored } from '@/core/database/documents'
import type { OfficeDocument } from '@/core/records/office'
import { type DocumentFilter, shownDocuments } from './shownDocuments'

const now = Date.parse('2026-03-20T12:00:00Z')
const document = (id: string, changes: Partial<OfficeDocument>) =>
  ({
    id,
    title: id,
    leadName: '',
    ownerName: '',
    chaseAfterDays: 7,
    createdAt: '2026-03-01',
    ...changes,
  }) as Stored<OfficeDocument>

const documents = [
  document('podpisany', { status: 'signed' }),
  document('szkic', { status: 'draft', leadName: 'Anna Żak' }),
  document('wczoraj', { status: 'sent', sentAt: '2026-03-19T12:00:00Z' }),
  document('spóźniony', { status: 'sent', sentAt: '2026-03-13T12:00:00Z' }),
  document('najstarszy', { status: 'sent', sentAt: '2026-02-13T12:00:00Z' }),
  document('odmowa', { status: 'rejected', createdAt: '2026-03-02' }),
]

test.each<[DocumentFilter, string, string[]]>([
  ['open', '', ['najstarszy', 'spóźniony', 'wczoraj', 'szkic']],
  ['all', '', ['najstarszy', 'spóźniony', 'wczoraj', 'szkic', 'odmowa', 'podpisany']],
  ['signed', '', ['podpisany']],
  ['all', ' anna ż', ['szkic']],
])('the register shows under "%s" and "%s": %j', (filter, search, ids) => {
  expect(shownDocuments(documents, filter, search, now).map(({ id }) => id)).toEqual(ids)
})
