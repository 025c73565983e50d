import { expect, test, vi } from 'vitest'
import type { Writer } from '@/core/database/documents'
import type { RequestConfirm } from '@/ui/confirmRequest'
import type { SessionUser } from '@/core/records/user'
import { callFunction } from '@/platform/callFunction'
import { updateDocument } from '@/platform/database'
import { handleSearchContact, onRejectInvitation, onRequestLevelChange } from './contactHandlers'

const { set } = vi.hoisted(() => ({ set: vi.fn() }))
vi.mock('@/platform/callFunction', () => ({ callFunction: vi.fn() }))
vi.mock('@/platform/database', () => ({
  db: {},
  updateDocument: vi.fn(),
  serverTime: () => null,
  runBatch: async (_db: object, write: (batch: Pick<Writer, 'set'>) => void) => write({ set }),
}))

const user = { uid: 'ja', email: 'ja@biuro.pl', externalContacts: [{ email: 'Ewa@inne.pl' }] } as SessionUser
const deps = { user, setAiToast: vi.fn(), requestConfirm: vi.fn<RequestConfirm>() }

test.each<[string, number, object, string]>([
  ['JA@biuro.pl', 200, { found: true }, 'To Twój własny adres.'],
  ['ewa@inne.pl', 200, { found: true }, 'Ten użytkownik jest już w Twojej sieci kontaktów.'],
  ['jan@inne.pl', 200, { found: false }, 'Nie znaleziono użytkownika w systemie KELVO.'],
  ['jan@inne.pl', 429, { error: 'Za dużo prób.' }, 'Za dużo prób.'],
  ['jan@inne.pl', 502, {}, 'Błąd wyszukiwania.'],
])('searching for %s (%i) finds nobody and says why', async (email, status, answer, message) => {
  vi.mocked(callFunction).mockResolvedValue({ status, ok: status === 200, answer, response: new Response() })
  expect(await handleSearchContact(deps, email)).toBeNull()
  expect(deps.setAiToast).toHaveBeenLastCalledWith({ type: 'warning', message })
})

test('a change of level is sent only after the yes, with its notice in the chat', async () => {
  onRequestLevelChange(deps, 'Ewa@inne.pl', 'ewa', 'support')
  const [question, confirm] = deps.requestConfirm.mock.calls[0]
  expect([question, set.mock.calls]).toEqual(['Czy wysłać prośbę o zmianę relacji na: WSPARCIE?', []])

  await confirm()
  expect(set.mock.calls.map(([, record]) => record)).toMatchObject([
    { requestedLevel: 'support', recipientEmail: 'ewa@inne.pl', status: 'pending' },
    { recipientEmail: 'ewa@inne.pl', text: expect.stringContaining('na: WSPARCIE.') },
  ])
})

test('an invitation counts as rejected only once that is stored', async () => {
  vi.mocked(updateDocument).mockRejectedValueOnce(new Error('odmowa'))
  await onRejectInvitation(deps, 'i1')
  expect(deps.setAiToast).toHaveBeenLastCalledWith({ type: 'error', message: 'Błąd: odmowa' })

  await onRejectInvitation(deps, 'i1')
  expect(vi.mocked(updateDocument).mock.lastCall?.slice(1)).toEqual([
    expect.arrayContaining(['invitations', 'i1']),
    { status: 'rejected' },
  ])
  expect(deps.setAiToast).toHaveBeenLastCalledWith({ type: 'info', message: 'Zaproszenie zostało odrzucone.' })
})
