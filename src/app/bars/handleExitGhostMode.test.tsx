import { expect, test, vi } from 'vitest'
import { keepForm, keptForms } from '@/platform/keptForms'
import { handleExitGhostMode } from './handleExitGhostMode'

vi.mock('@/platform/accounts', () => ({
  auth: { currentUser: { uid: 'support', email: 'support@x.pl', visit: { uid: 'anna', email: 'anna@x.pl' } } },
  closeSupportSession: async () => {},
  reloadAccount: async () => {},
}))

test('what support has begun in the visited account stays on its device no longer than the visit', async () => {
  vi.stubGlobal('location', { replace: vi.fn() })
  for (const uid of ['anna', 'support']) keepForm(uid, 'sale:ola', { form: { premium: '900' } })
  await handleExitGhostMode()
  expect([keptForms('anna'), keptForms('support')]).toEqual([[], ['sale:ola']])
  expect(location.replace).toHaveBeenCalled()
})
