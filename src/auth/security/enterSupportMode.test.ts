import { beforeEach, expect, test, vi } from 'vitest'
import { ServerTime } from '@/core/database/documents'
import { closeSupportSession, reloadAccount } from '@/platform/accounts'
import { callFunction } from '@/platform/callFunction'
import { readList } from '@/platform/database'
import { onEnterGhostMode } from './enterSupportMode'

vi.mock('@/platform/callFunction', async (load) => ({ ...(await load<object>()), callFunction: vi.fn() }))
vi.mock('@/platform/accounts', () => ({ closeSupportSession: vi.fn(), reloadAccount: vi.fn() }))
vi.mock('@/platform/database', () => ({ db: null, readList: vi.fn() }))
const replace = vi.fn()
vi.stubGlobal('location', { replace })

const crmUsers = ['ada', 'ewa'].map((id) => ({ id, email: `${id}@biuro.pl`, orgId: 'biuro' }))
const deps = { crmUsers, setAiToast: vi.fn() }

function serverAnswers(status: number, answer = {}) {
  vi.mocked(callFunction).mockResolvedValue({ status, ok: status === 200, answer, response: new Response() })
}

beforeEach(() => {
  vi.resetAllMocks()
  vi.mocked(readList).mockResolvedValue([])
})

test.each([
  ['ewa', 'ewa'],
  ['ewa@biuro.pl', 'ewa'],
  ['biuro', 'ada'],
])('%s leads into the account of %s', async (target, targetUid) => {
  serverAnswers(200)
  await onEnterGhostMode(deps, target)
  expect(callFunction).toHaveBeenCalledWith('startSupportSession', { targetUid })
  expect(reloadAccount).toHaveBeenCalledBefore(replace)
})

test('an office leads to the one there who has let technical support in', async () => {
  serverAnswers(200)
  vi.mocked(readList).mockResolvedValue([
    { id: 'ada', expiresAt: new ServerTime(Date.now() - 1) },
    { id: 'ewa', expiresAt: new ServerTime(Date.now() + 60_000), grantedAt: new ServerTime(Date.now()) },
  ] as never)
  await onEnterGhostMode(deps, 'biuro')
  expect(callFunction).toHaveBeenCalledWith('startSupportSession', { targetUid: 'ewa' })
})

test.each([
  ['nobody', {}, 'Nie znaleziono profilu'],
  ['ewa', { message: 'Okno zamknięte.' }, 'Okno zamknięte.'],
  ['ewa', {}, 'Ten agent nie wpuścił'],
])('%s, refused with %j, leaves the page as it is and says why', async (target, answer, reason) => {
  serverAnswers(403, answer)
  await onEnterGhostMode(deps, target)
  expect(deps.setAiToast.mock.lastCall?.[0].message).toContain(reason)
  expect(replace).not.toHaveBeenCalled()
})

test('a visit that the page could not take up is ended', async () => {
  serverAnswers(200)
  vi.mocked(reloadAccount).mockRejectedValue(new Error('brak sieci'))
  await onEnterGhostMode(deps, 'ewa')
  expect(closeSupportSession).toHaveBeenCalled()
  expect(deps.setAiToast.mock.lastCall?.[0].message).toBe('Nie udało się otworzyć wejścia: brak sieci')
  expect(replace).not.toHaveBeenCalled()
})
