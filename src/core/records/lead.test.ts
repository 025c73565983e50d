import { expect, test } from 'vitest'
import { ServerTime } from '../database/documents'
import { shortActivePolicy } from '../policies/currentPolicy'
import { type LeadMeeting, toListLead, withLeadDefaults } from './lead'
import type { Policy } from './policy'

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

test('a hole in a stored list is left out', () => {
  const meeting = { id: 'm1', date: '2026-03-20' }
  const stored = { id: 'a', deleted: false, meetings: [null, meeting] as LeadMeeting[] }
  expect(toListLead(stored).meetings).toEqual([meeting])
})

test('an older server time becomes ISO text', () => {
  expect(withLeadDefaults({ id: 'a', dateAdded: new ServerTime(86_400_000) }).createdAt).toBe(
    '1970-01-02T00:00:00.000Z',
  )
})

test('the current policy is whole again in a list, although the index holds it once', () => {
  const policies = [
    { id: 'old', premium: '100' },
    { id: 'new', premium: '200' },
  ]
  const read = (activePolicy: Policy) => {
    const stored = { id: 'a', deleted: false, policies, activePolicy }
    return toListLead({ ...stored, activePolicy: shortActivePolicy(stored) }).activePolicy
  }
  expect(shortActivePolicy({ policies, activePolicy: { id: 'new', premium: '200' } })).toEqual({ id: 'new' })
  for (const policy of [...policies, { id: 'new', premium: '250' }, { id: 'gone', premium: '1' }, { premium: '100' }]) {
    expect(read(policy)).toEqual(policy)
  }
})
