import { expect, test, vi } from 'vitest'
import { loadReportLeads } from './reportLeads'

vi.mock('@/platform/database', () => ({
  db: {},
  readLongList: async () => [{ id: 'open' }, { id: 'archived', deleted: true }, { id: 'gone', isSystemHidden: true }],
}))

test.each([
  ['within ten minutes', 'biuro', false, 599_999, []],
  ['after ten minutes', 'biuro', false, 600_000, [[[{ id: 'open' }]]]],
  ['when forced', 'biuro', true, 1, [[[{ id: 'open' }]]]],
  ['for another office', 'inne', false, 1, [[[{ id: 'open' }]]]],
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
  await loadReportLeads({ ...viewer, ...setters, reportLoad: { orgId: 'biuro', at: 0 } }, force, now)
  expect(setters.setReportLeads.mock.calls).toMatchObject(deliveries)
})
