import { expect, test, vi } from 'vitest'
import { type LoadedLead, withLeadDefaults } from '@/core/records/lead'
import { loadReportLeads } from './reportLeads'

vi.mock('@/platform/database', () => ({
  db: {},
  documentIdIn: (ids: string[]) => ids,
  readList: async (_db: unknown, _path: unknown, [ids]: string[][]) => ids.map((id) => ({ id, history: [fresh] })),
  readLongList: async () => [{ id: 'open', history: [fresh] }],
}))
vi.mock('../listeners/watchLeads', () => ({
  wholeLeadList: async () => [{ id: 'open' }, { id: 'quiet', history: [] }, { id: 'gone', isSystemHidden: true }],
}))

const fresh = vi.hoisted(() => ({ id: 'fresh', content: '' }))
const read = [
  [
    [
      { id: 'open', history: [fresh] },
      { id: 'quiet', history: [] },
    ],
  ],
]

test.each([
  ['within ten minutes', 'biuro', false, '2026-03-31T23:59:59', []],
  ['after ten minutes', 'biuro', false, '2026-04-01T00:02', read],
  ['in a new month', 'biuro', false, '2026-04-01T00:00', read],
  ['when forced', 'biuro', true, '2026-03-31T23:53', read],
  ['for another office', 'inne', false, '2026-03-31T23:53', read],
])('asked again %s', async (_name, activeOrgId, force, now, deliveries) => {
  const setters = {
    setReportLeads: vi.fn(),
    setReportLoad: vi.fn(),
    setDataLoading: vi.fn(),
    setReportsFailed: vi.fn(),
    setReportProgress: vi.fn(),
    dataLoading: false,
  }
  const viewer = { user: { uid: 'ja', email: 'ja@biuro.pl' }, activeOrgId, widziCaleBiuro: true, servedBossUids: [] }
  const at = Date.parse('2026-03-31T23:52')
  const list = { leads: [], leadsLoaded: true, isOnline: true }
  await loadReportLeads(
    { ...viewer, ...setters, ...list, reportLoad: { orgId: 'biuro', at, wholeAt: at, listed: [] } },
    force,
    Date.parse(now),
  )
  expect(setters.setReportLeads.mock.calls).toMatchObject(deliveries)
})

test('of fresh ones only those are read anew who have changed, and who is gone goes', async () => {
  const lead = (id: string): LoadedLead => withLeadDefaults({ id })
  const [same, sold, gone] = ['same', 'sold', 'gone'].map(lead)
  const at = Date.parse('2026-03-31T12:00')
  let shown = [same, sold, gone]
  const load = vi.fn()
  await loadReportLeads(
    {
      ...{ user: { uid: 'ja', email: 'ja@biuro.pl' }, activeOrgId: 'biuro', widziCaleBiuro: true, servedBossUids: [] },
      ...{ setDataLoading: vi.fn(), setReportsFailed: vi.fn(), setReportProgress: vi.fn(), dataLoading: false },
      ...{ leads: [same, lead('sold'), lead('new')], leadsLoaded: true, isOnline: true, setReportLoad: load },
      setReportLeads: (change) => (shown = typeof change === 'function' ? change(shown) : change),
      reportLoad: { orgId: 'biuro', at, wholeAt: at, listed: [same, sold, gone] },
    },
    false,
    at + 1,
  )
  expect(shown.map(({ id, history }) => [id, history])).toEqual([
    ['same', []],
    ['sold', [fresh]],
    ['new', [fresh]],
  ])
  expect(load.mock.calls[0][0]).toMatchObject({ at: at + 1, wholeAt: at })
})
