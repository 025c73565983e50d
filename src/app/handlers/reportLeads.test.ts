import { expect, test, vi } from 'vitest'
import { loadReportLeads } from './reportLeads'

vi.mock('@/platform/database', () => ({
  db: {},
  readLongList: async () => [{ id: 'open' }, { id: 'archived', deleted: true }, { id: 'gone', isSystemHidden: true }],
}))

const read = [[[{ id: 'open' }]]]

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
  const reportLoad = { orgId: 'biuro', at: Date.parse('2026-03-31T23:52') }
  await loadReportLeads({ ...viewer, ...setters, reportLoad }, force, Date.parse(now))
  expect(setters.setReportLeads.mock.calls).toMatchObject(deliveries)
})
