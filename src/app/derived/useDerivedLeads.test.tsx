import { renderHook } from '@testing-library/react'
import { expect, test } from 'vitest'
import { defaultDelegationScope } from '@/core/people/delegationRules'
import { maskPlaceholders } from '@/core/leads/maskLead'
import { indeksLudzi } from '@/reports/statistics'
import { type Lead, withLeadDefaults } from '@/core/records/lead'
import type { Root } from '../root'
import { useDerivedLeads } from './useDerivedLeads'
import { useReportLeads } from './useReportLeads'

type Sources = Parameters<typeof useDerivedLeads>[0]

const lead = (id: string, fields: Partial<Lead> = {}) =>
  withLeadDefaults({ id, name: id, phone: '600700800', orgId: 'biuro', ...fields })
const boss = { agentEmail: 'Boss@biuro.pl', agentUid: 'boss' }
const leads = [
  lead('own', { agentEmail: 'me@biuro.pl' }),
  lead('lent', { ...boss, isSupportActive: true, supporterEmail: 'ME@biuro.pl' }),
  lead('private', { ...boss, secretariatMode: 'private' }),
  lead('unassigned'),
]
const kept = [lead('kept', { agentEmail: 'me@biuro.pl', orgId: 'former' })]
const me = { id: 'me', email: 'me@biuro.pl' }
const colleagues = indeksLudzi([me, { id: 'boss', email: 'boss@biuro.pl' }])
const agent: Sources = {
  leads,
  trashLeads: [],
  formerSales: [],
  fullLeads: {},
  isProtected: true,
  email: 'me@biuro.pl',
  orgId: 'biuro',
  isAdmin: false,
  isActuallyAdminMode: false,
  selectedAgentFilter: 'all',
  actingAs: null,
  colleagues,
}
const manager = { ...agent, isAdmin: true, isActuallyAdminMode: true }
const actingAs = { bossUid: 'boss', bossEmail: 'boss@biuro.pl', bossName: 'Boss', scope: defaultDelegationScope }

const derive = (initialProps: Sources) => renderHook(useDerivedLeads, { initialProps })

test.each<[string, Sources, string[]]>([
  ['an agent', agent, ['own', 'lent']],
  ['a manager in his own view', { ...agent, isAdmin: true }, ['own', 'lent', 'unassigned']],
  ['a manager of the whole office', manager, ['own', 'lent', 'private', 'unassigned']],
  ['a manager with a client in his former office', { ...agent, isAdmin: true, leads: kept }, ['kept']],
  ['the office, without that client', { ...manager, leads: kept }, []],
  ['a manager of the unassigned', { ...manager, selectedAgentFilter: 'unassigned' }, ['unassigned']],
  [
    'a manager after an agent has left',
    { ...manager, selectedAgentFilter: 'unassigned', colleagues: indeksLudzi([me]) },
    ['private', 'unassigned'],
  ],
  ['a manager of one agent', { ...manager, selectedAgentFilter: 'boss@biuro.pl' }, ['lent', 'private']],
  ['an assistant at work for her adviser', { ...agent, actingAs }, ['lent']],
])('the leads of %s', (_who, sources, ids) => {
  expect(derive(sources).result.current.currentLeads.map(({ id }) => id)).toEqual(ids)
})

test("an assistant's reports are of her own clients also while she works for her adviser", () => {
  const root = { ...agent, actingAs, user: agent, reportLeads: leads } as unknown as Root
  const { leads: reported } = renderHook(() => useReportLeads(root)).result.current
  expect(reported.map(({ id }) => id)).toEqual(['own', 'lent'])
})

test.each([
  [true, maskPlaceholders.phone],
  [false, '600700800'],
])("with protection %s a manager reads an agent's client as %s, in list and card alike", (isProtected, phone) => {
  const { currentLeads, openedLeads } = derive({ ...manager, isProtected, fullLeads: { private: leads[2] } }).result
    .current
  expect([currentLeads[2].phone, openedLeads.private.phone]).toEqual([phone, phone])
})

test('a manager reads only the clients of his own view in full when he names or meets any of the office', () => {
  const namesFor = (sources: Sources) => leads.map(derive(sources).result.current.maskLead).map(({ name }) => name)
  expect(namesFor({ ...agent, isAdmin: true })).toEqual(['own', 'lent', 'private***', 'unassigned'])
  expect(namesFor(manager)).toEqual(['own', 'lent', 'private***', 'unassigned'])
  expect(namesFor({ ...agent, actingAs })).toEqual(['own', 'lent', 'private', 'unassigned'])
})

test.each<[string, Sources, string[]]>([
  ['a manager', manager, ['own', 'lent', 'unassigned']],
  ['a manager in his own view', { ...agent, isAdmin: true }, ['own', 'lent', 'unassigned']],
  ['a manager without protection', { ...manager, isProtected: false }, ['own', 'lent', 'private', 'unassigned']],
  ['an assistant', { ...agent, actingAs }, ['own', 'lent', 'private', 'unassigned']],
])('the phone book of %s', (_who, sources, ids) => {
  expect(derive(sources).result.current.phoneBookLeads.map(({ id }) => id)).toEqual(ids)
})

test('drawing again redoes nothing, and a changed lead leaves the other masked copies alone', () => {
  const { result, rerender } = derive(manager)
  const before = result.current.currentLeads

  rerender({ ...manager })
  expect(result.current.currentLeads).toBe(before)

  rerender({ ...manager, leads: leads.with(3, lead('unassigned', { status: 'Kontakt' })) })
  expect(result.current.currentLeads[2]).toBe(before[2])
  expect(result.current.getPipelineData[1]).toEqual({ status: 'Kontakt', count: 1, percent: 100 })
})
