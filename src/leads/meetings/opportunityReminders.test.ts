import { expect, test } from 'vitest'
import type { LeadFields } from '@/core/records/lead'
import { withOpportunityReminders } from './opportunityReminders'

const owner = { email: 'anna@kelvo.example' }
const now = new Date('2026-01-15T12:00')

function remindedOfWedding(when: string, lead: LeadFields = {}) {
  const facts = [{ id: 'f', type: 'wedding', group: 'family', label: 'Ślub', data: { when } } as const]
  const change = withOpportunityReminders({ ...lead, lifeProfile: { ...lead.lifeProfile, facts } }, owner, now)
  return { count: change.count, lead: { ...lead, ...change.extra, meetings: change.meetings } }
}

test('a dated plan gets one reminder, which follows when the month changes', () => {
  const { lead } = remindedOfWedding('2026-09')
  expect(lead.meetings).toMatchObject([{ date: '2026-06-01', user: owner.email, oppKey: 'f:2026' }])
  expect(lead.meetings[0].notes).toContain('wrzesień 2026')
  expect(remindedOfWedding('2026-09', lead).count).toBe(0)
  expect(remindedOfWedding('2026-10', lead).lead.meetings).toMatchObject([
    { id: lead.meetings[0].id, date: '2026-07-01' },
  ])
})
