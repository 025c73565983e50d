import { expect, test, vi } from 'vitest'
import type { LeadFields } from '@/core/records/lead'
import type { Policy } from '@/core/records/policy'
import type { Database } from '@/platform/database'
import { callPanelKlientaAgent } from '../callServer'
import { moveClientPolicyToPortfolio } from './moveClientPolicyToPortfolio'

const { update, read } = vi.hoisted(() => ({ update: vi.fn(), read: vi.fn() }))
vi.mock('../callServer', () => ({ callPanelKlientaAgent: vi.fn() }))
vi.mock('@/platform/database', () => ({
  runTransaction: (_db: Database, run: (tx: object) => unknown) => run({ read, update }),
}))

const bought: Policy = { id: 'a', number: 'PO 123456', insurer: 'Warta', premium: '628.00', notes: 'Klucze u syna' }

test.each<[what: string, numer: string, policies: object[]]>([
  ['that he has bought here gets only what it lacks', 'PO123456', [{ ...bought, product: 'OC', idZPanelu: 'p' }]],
  ['from elsewhere stands beside it', 'X100009', [bought, { number: 'X100009', zPaneluKlienta: true }]],
])('a policy of which a client has told in his portal, and %s', async (_, numer, policies) => {
  const told = { id: 'p', towarzystwo: 'Warta', produkt: 'OC', numer, skladka: 628 }
  vi.mocked(callPanelKlientaAgent).mockResolvedValue({ polisyWlasne: [told] })
  read.mockResolvedValue({ policies: [bought], activePolicy: bought } satisfies LeadFields)
  await moveClientPolicyToPortfolio({} as Database, 'klient', 'p')
  const [, written] = update.mock.lastCall!
  expect(written.policies).toHaveLength(policies.length)
  expect(written.policies).toMatchObject(policies)
  expect(!!written.policies[0].zPaneluKlienta).toBe(false)
})
