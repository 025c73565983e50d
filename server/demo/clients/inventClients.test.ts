import { expect, test } from 'vitest'
import { statusSprzedana } from '@/core/leads/leadVocabulary'
import { samePolicy } from '@/core/policies/policies'
import { policyCategoryIdSet } from '@/core/policies/policyCategories'
import { officeClock } from '../officeClock'
import { type DemoPeople, staff } from '../staff'
import { inventClients } from './inventClients'

const people = Object.fromEntries(
  Object.entries(staff).map(([key, person]) => [key, { ...person, uid: key, email: `${key}@kelvo.example` }]),
) as DemoPeople

test.each(['2026-03-30T05:10:00Z', '2026-12-26T11:30:00Z'])('at %s every client has a past that adds up', (time) => {
  const now = new Date(time)
  for (const { lead, calls } of inventClients(300, people, officeClock(now))) {
    const dates = lead.history.map(({ date }) => date)
    expect([...dates, now.toISOString()]).toEqual([...dates, now.toISOString()].sort())
    expect(lead.createdAt).toBe(dates[0])
    expect(samePolicy(lead.activePolicy, lead.policies?.at(-1))).toBe(lead.status === statusSprzedana)
    expect(calls).toHaveLength(lead.history.filter(({ content }) => /próba #/.test(content)).length)
  }
})

test('the same moment gives the same clients, with meetings overdue, today and ahead', () => {
  const clock = officeClock(new Date('2026-09-16T08:00:00Z'))
  const clients = inventClients(300, people, clock)
  expect(inventClients(300, people, clock)).toEqual(clients)

  const open = clients
    .filter(({ agent }) => agent === people.agent)
    .flatMap(({ lead }) => lead.meetings.filter((meeting) => !meeting.completed))
  expect(new Set(open.map(({ date = '' }) => date.localeCompare(clock.today)))).toEqual(new Set([-1, 0, 1]))
})

test("the first agent's book holds every kind of policy and a company of 200 people", () => {
  const own = inventClients(60, people, officeClock(new Date('2026-09-16T08:00:00Z'))).filter(
    ({ agent }) => agent === people.agent,
  )
  const policies = own.flatMap(({ lead }) => lead.policies ?? [])
  expect(new Set(policies.map(({ policyCategory }) => policyCategory))).toEqual(policyCategoryIdSet)
  expect(Math.max(...policies.map(({ members = [] }) => members.length))).toBe(200)
})
