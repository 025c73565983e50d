import { expect, test } from 'vitest'
import { maskLeadForManager } from '@/core/leads/maskLead'
import { type LeadFields, withLeadDefaults } from '@/core/records/lead'
import { translate } from '@/core/texts/text'
import { type CalendarSources, getAllMeetings } from './getAllMeetings'

const user = { uid: 'me', email: 'me@x.pl', orgId: 'biuro' }
const day = { date: '2027-03-01', time: '10:00' }
const lead = (id: string, agentEmail: string, more: LeadFields = {}) =>
  withLeadDefaults({ id, name: 'Jan Nowak', agentEmail, meetings: [{ id, ...day, notes: 'Tajne' }], ...more })
const entry = (id: string, owner: string, more = {}) => ({
  id,
  ...day,
  user: owner,
  orgId: 'biuro',
  notes: 'Tajne',
  ...more,
})

const leads = [lead('mine', 'Me@x.pl'), lead('bosses', 'boss@x.pl'), lead('archived', 'me@x.pl', { deleted: true })]
const sources: CalendarSources = {
  user,
  leads,
  currentLeads: leads,
  maskLead: (same) => same,
  globalEvents: [
    entry('own', 'me@x.pl', { participants: ['me@x.pl'] }),
    entry('invited', 'anna@x.pl', { orgId: 'inne', participants: ['me@x.pl'] }),
    entry('shared', 'boss@x.pl'),
    entry('private', 'boss@x.pl', { hideFromSecretariat: true }),
  ],
  zajetoscZespolu: [
    { id: 'bosses', agentEmail: 'boss@x.pl', terminy: [{ id: 'twice', ...day }] },
    { id: 'other', agentUid: 'me', terminy: [{ id: 'my-term', ...day }] },
    { id: 'unread', agentEmail: 'ewa@x.pl', terminy: [{ id: 'term', ...day }] },
    { id: 'kept', agentEmail: 'Boss@x.pl', terminy: [{ id: 'visit', ...day }] },
  ],
  crmUsers: [{ email: 'Anna@x.pl', name: 'Anna Lis' }],
  viewAllCalendars: false,
  isActuallyAdminMode: false,
  selectedAgentFilter: 'all',
  actingAs: null,
  widziCaleBiuro: false,
  t: translate,
}
const itemsWith = (changes: Partial<CalendarSources>) => getAllMeetings({ ...sources, ...changes })
const forBoss = (calendar: boolean) => ({
  actingAs: {
    bossUid: 'boss',
    bossEmail: 'boss@x.pl',
    bossName: '',
    scope: { calendar, notes: true, clients: true, finance: false },
  },
})

// Reserved time stands in brackets.
test.each<[string, Partial<CalendarSources>, string]>([
  ['nobody', { user: null }, ''],
  ['an agent', {}, 'mine own invited'],
  [
    'an agent in the team view',
    { viewAllCalendars: true },
    'mine [bosses] [term] [visit] own invited [shared] [private]',
  ],
  [
    'a manager in the team view',
    { viewAllCalendars: true, widziCaleBiuro: true },
    'mine [bosses] own invited [shared] [private]',
  ],
  ['a manager', { isActuallyAdminMode: true }, 'mine [bosses] own [shared] [private]'],
  [
    'a manager looking at one agent',
    { isActuallyAdminMode: true, selectedAgentFilter: 'boss@x.pl' },
    '[bosses] [shared] [private]',
  ],
  [
    'a manager looking at the clients of somebody who has left',
    {
      ...{ isActuallyAdminMode: true, selectedAgentFilter: 'unassigned', viewAllCalendars: true },
      currentLeads: [lead('left', 'gone@x.pl')],
    },
    'left',
  ],
  ['an assistant', forBoss(true), 'bosses [visit] shared [private]'],
  ['an assistant without the calendar', { ...forBoss(false), currentLeads: [leads[1]] }, 'mine own invited'],
])('what %s sees', (_, changes, expected) => {
  const items = itemsWith(changes)
  expect(items.map(({ id, _rodoBusy }) => (_rodoBusy ? `[${id}]` : id)).join(' ')).toBe(expected)
  for (const reserved of items.filter(({ _rodoBusy }) => _rodoBusy)) {
    expect(JSON.stringify(reserved)).not.toMatch(/Tajne|Nowak/)
    expect(reserved.leadId).toBeFalsy()
  }
})

test('items are named after their lead, their kind or their sender', () => {
  expect(itemsWith({ viewAllCalendars: true }).map(({ leadName, user }) => `${leadName} ${user}`)).toEqual([
    'Jan Nowak Me@x.pl',
    '🔒 Czas zarezerwowany boss@x.pl',
    '🔒 Czas zarezerwowany ewa@x.pl',
    '🔒 Czas zarezerwowany boss@x.pl',
    'Zadanie me@x.pl',
    'Zaproszenie od: Anna Lis anna@x.pl',
    'Prywatne boss@x.pl',
    'Prywatne boss@x.pl',
  ])
})

test("a manager's own meeting with an agent's client does not give that client away", () => {
  const [item] = itemsWith({
    isActuallyAdminMode: true,
    leads: [lead('his', 'boss@x.pl', { meetings: [{ id: 'm', ...day, user: user.email }] })],
    maskLead: (one) => maskLeadForManager(one, user, true),
  })
  expect(item).toMatchObject({ leadId: 'his', leadName: 'Jan N.***' })
})

test("an assistant's own call to her adviser's client stands in her own calendar", () => {
  const served = lead('served', 'boss@x.pl', { meetings: [{ id: 'retry', ...day, user: user.email }] })
  const own = itemsWith({ leads: [served], currentLeads: [], globalEvents: [] })
  expect(own.map(({ id, leadId }) => [id, leadId])).toEqual([['retry', 'served']])
})

test('the earliest comes first, and undated items last in their own order', () => {
  const starts = [
    ['', ''],
    ['2.3.2027', '9.30'],
    ['kiedyś', ''],
    ['2027-03-02', ''],
    ['2027-03-01', '23:00'],
  ]
  const globalEvents = starts.map(([date, time], place) => entry(String(place), user.email, { date, time }))
  expect(itemsWith({ currentLeads: [], globalEvents }).map(({ id }) => id)).toEqual(['4', '3', '1', '0', '2'])
})
