import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import type { HistoryEntry, RecentHistory } from '@/core/records/lead'
import { leadPath, recentHistoriesCollection } from '@/core/database/paths'
import type { Services } from '../services'
import recentHistories from './recentHistories'
import { ofAgent, openSampleWorld, type SampleWorld } from '../access/testing/sampleWorld'

let world: SampleWorld
beforeAll(async () => {
  vi.useFakeTimers({ now: new Date('2026-05-15T12:00'), toFake: ['Date'] })
  world = await openSampleWorld()
})
afterAll(() => world.close())

const copyOf = (id: string) => world.documents.find<RecentHistory>([recentHistoriesCollection, id])
const entry = (date: string, fields: Partial<HistoryEntry> = {}): HistoryEntry => ({
  ...{ id: date, date, type: 'note', content: 'Pyta o ratę', ...fields },
})
const february = entry('2026-02-28T20:00')
const march = entry('2026-03-01T08:00')
const sms = entry('2021-01-05', { type: 'system', content: '📱 Wysłano SMS: Dzień dobry' })
const status = entry('2021-01-04', { type: 'status', content: 'Status zmieniony na: Umówiony' })
const forEver = Number.MAX_SAFE_INTEGER

test.each<[what: string, history: HistoryEntry[], kept: HistoryEntry[], neededUntil?: number]>([
  [
    'since the month before last',
    [february, march, entry('2026-05-01', { deleted: true })],
    [march],
    Date.parse('2026-06-02T00:00'),
  ],
  ['that bears no date', [february, entry('')], [entry('')], forEver],
  ['of messages and the changes of status around them', [status, sms, february], [status, sms], forEver],
  ['of nothing, once all is long over', [status, february], []],
])('reports read a history %s', async (what, history, kept, neededUntil) => {
  await world.documents.set(leadPath(what), { ...ofAgent, history: [march] })
  await world.documents.update(leadPath(what), { history })
  const copy = await copyOf(what)
  expect([copy?.history ?? [], copy?.neededUntil]).toEqual([kept, neededUntil])
})

test('a copy goes when nothing of it is needed any more', async () => {
  const last = { over: march, open: entry('2026-04-01T08:00') }
  for (const [id, one] of Object.entries(last)) await world.documents.set(leadPath(id), { ...ofAgent, history: [one] })
  await recentHistories.run!({ ...({ documents: world.documents } as Services), now: new Date('2026-06-02T03:00') })
  expect([await copyOf('over'), await copyOf('open')]).toMatchObject([null, { history: [last.open] }])
})
