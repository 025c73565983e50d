import { expect, test } from 'vitest'
import { takenBy } from '@/core/time/takenTime'
import { takenLabel, takenTerms } from './takenTerms'

test('a planned talk takes the hour of the agent and of his manager, and names itself', () => {
  const people = ['agent', 'manager', 'colleague'].map((id) => ({ id, email: `${id}@x.pl` }))
  const plannedTalks = [
    {
      orgId: 'biuro',
      agentUid: 'agent',
      utworzyl: 'manager',
      termin: '2027-03-01T11:00',
      status: 'zaplanowana' as const,
    },
  ]
  const terms = takenTerms({ leads: [], globalEvents: [], zajetoscZespolu: [], absences: [], plannedTalks, people })
  const found = people.map(({ email }) => takenBy(terms, email, { date: '2027-03-01', time: '11:30' }))
  expect(found.map((term) => term && takenLabel(term))).toEqual(['Rozmowa 1:1', 'Rozmowa 1:1', undefined])
})
