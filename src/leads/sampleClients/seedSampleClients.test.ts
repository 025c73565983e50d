import { beforeEach, expect, test, vi } from 'vitest'
import { msPerDay } from '@/core/time/days'
import type { Lead } from '@/core/records/lead'
import { addDocument } from '@/platform/database'
import { seedSampleClients } from './seedSampleClients'

vi.mock('@/platform/database', () => ({ db: {}, addDocument: vi.fn() }))

const now = new Date('2026-09-17T10:00:00Z')
const written = () => vi.mocked(addDocument).mock.calls.map(([, , lead]) => lead as Required<Lead>)

beforeEach(() => void vi.mocked(addDocument).mockReset())

test('the clients get a past, their meetings and a policy', async () => {
  expect(await seedSampleClients('ewa', 'Ewa@Example.com', 'biuro', 'pl', now)).toBe(true)

  const daysBack = written().map(({ history }) =>
    history.map(({ date }) => (now.getTime() - Date.parse(date)) / msPerDay),
  )
  expect(daysBack).toEqual([[3], [7, 4], [11, 8, 5], [15, 12, 9, 6]])
  expect(written()).toMatchObject([
    {
      isDemo: true,
      source: 'DEMO',
      agentEmail: 'ewa@example.com',
      history: [{ user: 'Ewa@Example.com' }],
      meetings: [],
    },
    { meetings: [{ date: '2026-09-18', time: '15:00' }] },
    { meetings: [{ date: '2026-09-19', time: '10:00' }] },
    { activePolicy: { startDate: '2026-09-09' } },
  ])
})

test.each([
  ['ewa@example.com', 'biuro', 'DE-at', 'Anna Beispiel'],
  ['ewa@example.com', 'biuro', 'fi', 'Anna Przykładowa'],
  ['ewa@example.com', 'kelvo-main', 'pl', undefined],
  ['owner@kelvo.example', 'biuro', 'pl', undefined],
])('%s in %s, speaking %s, first gets %s', async (email, orgId, language, name) => {
  await seedSampleClients('ewa', email, orgId, language)
  expect(written()[0]?.name).toBe(name)
})

test('a refused write ends the run and is no success', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  vi.mocked(addDocument).mockRejectedValue(new Error('refused'))
  expect(await seedSampleClients('ewa', 'ewa@example.com', 'biuro')).toBe(false)
  expect(written()).toHaveLength(1)
})
