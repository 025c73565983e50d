import { expect, test } from 'vitest'
import type { CalendarItem } from '@/core/records/calendar'
import { dayPlanOf } from './dayPlan'

const noon = '2027-06-15T12:00+02:00'

test.each<[Partial<CalendarItem>, string, string?]>([
  [{ date: '2027-06-14' }, noon, 'overdue'],
  [{ date: '2027-06-15', time: '11:59' }, noon, 'overdue'],
  [{ date: '2027-06-15', time: '12:30' }, noon, 'today'],
  [{ date: '2027-06-15', time: '' }, noon, 'today'],
  [{ date: '2027-06-14', endDate: '2027-06-16' }, noon, 'today'],
  [{ date: '2027-06-10', endDate: '2027-06-14' }, noon, 'overdue'],
  [{ date: '2027-06-14', completed: true }, noon, undefined],
  [{ date: '2027-06-16' }, noon, undefined],
  [{ date: '2027-06-14', _rodoBusy: true }, noon, undefined],
  [{ date: '2027-06-14', isInvitation: true }, noon, undefined],
  [{ date: '2027-06-14' }, '2027-06-15T00:30+02:00', 'overdue'],
  [{ date: '2027-06-15' }, '2027-06-15T00:30+02:00', 'today'],
])('%o at %s is %s', (fields, now, list) => {
  const item = { id: 'a', ...fields }
  expect(dayPlanOf([item], new Date(now))).toEqual({ overdue: [], today: [], ...(list && { [list]: [item] }) })
})
