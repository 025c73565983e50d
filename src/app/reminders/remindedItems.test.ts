import { expect, test } from 'vitest'
import type { Stored } from '@/core/database/documents'
import type { GlobalEvent } from '@/core/records/calendar'
import { withLeadDefaults } from '@/core/records/lead'
import type { ActingAs } from '@/core/records/secretariat'
import { reminderTexts } from '@/core/time/reminderTexts'
import { getAllMeetings } from '@/leads/meetings/getAllMeetings'
import { remindedItems } from './remindedItems'

const [me, boss] = ['me@biuro.pl', 'boss@biuro.pl']
const entry = (id: string, user: string): Stored<GlobalEvent> => ({
  ...{ id, user, orgId: 'biuro', date: '2026-03-05', time: '10:00', topic: 'Zadanie', notes: `Oddzwonić do ${id}` },
})
const leadOf = (id: string, agentEmail: string) =>
  withLeadDefaults({ id, agentEmail, meetings: [{ id, date: '2026-03-05', time: '11:00' }] })

test('an assistant is reminded of her own appointments while she works for an adviser, and by what they are about', () => {
  const [own, served] = [leadOf('own-client', me), leadOf('client', boss)]
  const sources = {
    ...{ user: { uid: 'me', email: me, orgId: 'biuro' }, leads: [own, served], currentLeads: [served] },
    globalEvents: [entry('Ola', me), entry('Jan', boss)],
    ...{ maskLead: <L>(lead: L) => lead, zajetoscZespolu: [], crmUsers: [], selectedAgentFilter: 'all' },
    ...{ viewAllCalendars: false, isActuallyAdminMode: false, widziCaleBiuro: false },
    actingAs: { bossUid: 'boss', bossEmail: boss, scope: { calendar: true } } as unknown as ActingAs,
  }
  const shown = getAllMeetings({ ...sources, t: (key) => key })
  expect(shown.map(({ id }) => id)).toEqual(['Jan', 'client'])
  const items = remindedItems({ ...sources, getAllMeetings: shown })
  expect(items.map(({ id }) => id)).toEqual(['Ola', 'own-client', 'Jan', 'client'])
  expect(reminderTexts(items[0], 0).body).toBe('Zadanie: Oddzwonić do Ola')
})
