import { render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { afterEach, expect, test, vi } from 'vitest'
import { fakeServer, fakeShell } from '@/platform/fakeDevice'
import { markRelogin } from './deviceMarks'
import { LoginScreen } from './LoginScreen'
import { signInByProvider } from './signIn'

type Reply = Parameters<typeof fakeServer>[number]

const allowed: Reply = [200, { blocked: false }]
const refusal = (code: string, more = {}): Reply => [400, { code, ...more }]
const codeDue = refusal('auth/multi-factor-auth-required', {
  pendingSecondFactor: { ticket: 't', email: 'ola@biuro.pl' },
})
const alertText = async () => (await screen.findByRole('alert')).textContent

async function sendPassword(...replies: Reply[]) {
  fakeServer(...replies)
  render(<LoginScreen />)
  await userEvent.type(screen.getByPlaceholderText('Adres e-mail'), 'ola@biuro.pl')
  await userEvent.type(screen.getByPlaceholderText('Hasło'), 'sekret{Enter}')
}

afterEach(() => vi.unstubAllGlobals())

test.each<[Reply[], string]>([
  [[[200, { blocked: true, retryAfterSeconds: 61 }]], 'za ok. 2 min'],
  [[[200, { blocked: true }]], 'za ok. 1 min'],
  [['offline', refusal('auth/too-many-requests')], 'Zbyt wiele prób'],
  [[allowed, refusal('auth/user-disabled')], 'zablokowane przez administratora'],
  [[allowed, 'offline'], 'Brak połączenia'],
  [[allowed, refusal('auth/internal-error')], 'Błąd logowania'],
])('the answers %j end in "%s"', async (replies, message) => {
  await sendPassword(...replies)
  expect(await alertText()).toContain(message)
})

test.each<[Reply, string, string | undefined]>([
  [refusal('auth/invalid-verification-code'), 'Nieprawidłowy kod', ''],
  ['offline', 'Brak połączenia', '123456'],
  [refusal('auth/invalid-multi-factor-session'), 'Minęło za dużo czasu', undefined],
])('a code answered with %j says "%s" and leaves %j in the field', async (reply, message, left) => {
  await sendPassword(allowed, codeDue, reply)
  await screen.findByPlaceholderText('000000')
  await userEvent.paste('١٢٣ ٤٥٦')
  await userEvent.keyboard('{Enter}')
  expect(await alertText()).toContain(message)
  expect(screen.queryByPlaceholderText<HTMLInputElement>('000000')?.value).toBe(left)
})

test('the reason for a forced sign-in is told once', () => {
  markRelogin('weekly')
  const first = render(<LoginScreen />)
  screen.getByText(/raz na 7 dni/)
  first.unmount()
  render(<LoginScreen />)
  expect(screen.queryByText(/raz na 7 dni/)).toBeNull()
})

test('a phone signs in with its stored password only behind the fingerprint', async () => {
  const verifyIdentity = vi.fn().mockRejectedValueOnce(new Error('not recognised'))
  const getCredentials = async () => ({ username: 'ola@biuro.pl', password: 'sekret' })
  fakeShell({ Biometric: { isAvailable: async () => ({ isAvailable: true }), verifyIdentity, getCredentials } })
  fakeServer(codeDue)
  render(<LoginScreen />)

  await userEvent.click(await screen.findByText('Zaloguj odciskiem palca'))
  expect(fetch).not.toHaveBeenCalled()
  await userEvent.click(screen.getByText('Zaloguj odciskiem palca'))
  await userEvent.click(await screen.findByText('Wróć do logowania'))
  screen.getByDisplayValue('ola@biuro.pl')
})

test.each([
  ['12501: user closed', undefined],
  ['10: DEVELOPER_ERROR', expect.stringContaining('nie jest jeszcze skonfigurowane')],
  ['no idea', expect.stringContaining('Nie udało się zalogować')],
])('the phone’s provider plugin fails with "%s"', async (message, shown) => {
  fakeShell({ IdentityProvider: { signIn: () => Promise.reject(new Error(message)) } })
  expect((await signInByProvider()).error).toEqual(shown)
})
