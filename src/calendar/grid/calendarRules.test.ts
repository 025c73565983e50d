/*
 * Checks the pure rules behind the calendar: how items spread over days, which colour wins, whose
 * items a scope lets through and when a colleague is named. The scope tests share one user, agent
 * list and item list, and each row overrides just the fields it is about.
 */
import { expect, test } from 'vitest'
import type { CalendarItem } from '@/core/records/calendar'
import { calendarItemColor, itemsByDay } from './calendarItem'
import { type CalendarScope, colleagueOf, itemsInScope } from './calendarScope'

const ids = (items: CalendarItem[]) => items.map(({ id }) => id).join(' ')

test('only a later last day makes a bar, and an item without a time comes first', () => {
  // 'untimed' ends before it starts, so it is a single of the 14th, and its missing time sorts as
  // 00:00. 'trip' began before the shown days but still covers two of them; 'undated' matches no
  // day.
  const days = itemsByDay(
    [
      { id: 'late', date: '2026-09-14', endDate: '2026-09-14', time: '12:00' },
      { id: 'untimed', date: '2026-09-14', endDate: '2026-09-01' },
      { id: 'trip', date: '2026-09-10', endDate: '2026-09-15' },
      { id: 'undated' },
    ],
    ['2026-09-14', '2026-09-15', '2026-09-16'],
  )
  expect(days.map(({ spans, singles }) => [ids(spans), ids(singles)])).toEqual([
    ['trip', 'untimed late'],
    ['trip', ''],
    ['', ''],
  ])
})

// The rows climb from the weakest rule to the strongest: the order of the word patterns, own entry
// over words, business over own entry, the item's colour over its kind, and the owner's colour
// over that, despite the space and capital in the address.
test.each<[Partial<CalendarItem>, string]>([
  [{ topic: 'Spotkanie', notes: 'Podpis i mail' }, '#15803d'],
  [{ topic: 'Spotkanie', isGlobalEvent: true }, '#f97316'],
  [{ isGlobalEvent: true, rodzaj: 'sluzbowe' }, '#1e3a8a'],
  [{ rodzaj: 'sluzbowe', color: '#111111' }, '#111111'],
  [{ color: '#111111', user: ' Ewa@x.pl' }, '#222222'],
])('among colleagues %j is drawn in %s', (item, color) => {
  expect(calendarItemColor({ id: 'a', ...item }, [{ email: 'ewa@x.pl', color: '#222222' }])).toBe(color)
})

const user = { email: 'me@x.pl', orgId: 'biuro' }
const agents = [user, { email: 'ewa@x.pl', name: 'Ewa', orgId: 'biuro' }, { email: 'far@x.pl', orgId: 'inne' }]
const scope = { user, agents, viewAllCalendars: false, isActuallyAdminMode: false, selectedAgentFilter: 'all' }
const items = [
  { id: 'mine', user: 'Me@x.pl' },
  { id: 'invited', user: 'far@x.pl', participants: ['me@x.pl'] },
  { id: 'colleague', user: 'ewa@x.pl' },
  { id: 'stranger', user: 'far@x.pl' },
  { id: 'hers', user: 'far@x.pl', participants: ['ewa@x.pl'] },
]

// The first row shows that a filter does nothing outside admin mode. 'hers' stays out of the team
// view because an invitation counts for the user and the served adviser, not for colleagues.
test.each<[Partial<CalendarScope>, string]>([
  [{ selectedAgentFilter: 'ewa@x.pl' }, 'mine invited'],
  [{ viewAllCalendars: true }, 'mine invited colleague'],
  [{ viewAllCalendars: true, user: { ...user, orgId: 'individual' } }, 'mine invited'],
  [{ isActuallyAdminMode: true, selectedAgentFilter: 'ewa@x.pl' }, 'colleague'],
  [{ isActuallyAdminMode: true, selectedAgentFilter: 'unassigned' }, 'mine invited colleague stranger hers'],
  [{ servedEmail: 'ewa@x.pl' }, 'mine invited colleague hers'],
])('with %j the calendar shows: %s', (changes, shown) => {
  expect(ids(itemsInScope(items, { ...scope, ...changes }))).toBe(shown)
})

test.each<[Partial<CalendarScope>, string[]]>([
  [{}, []],
  [{ viewAllCalendars: true }, ['far@x.pl', 'Ewa']],
  [{ isActuallyAdminMode: true, selectedAgentFilter: 'ewa@x.pl' }, []],
])('with %j the cards name %j', (changes, names) => {
  const changed = { ...scope, ...changes }
  expect(itemsInScope(items, changed).flatMap((item) => colleagueOf(item, changed) ?? [])).toEqual(names)
})
