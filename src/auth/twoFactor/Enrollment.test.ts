/*
 * Drives the enrolment steps against mocked account calls and checks the state that Enrollment
 * reports after each one. openWizard builds an Enrollment, copies every reported state into a
 * plain object and waits for start() to finish, so a test reads wizard.state where a component
 * would render it. The pending secret lives in a module variable and outlasts a single wizard,
 * which is what the tests that open a second one rely on.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { type Account, type AuthCode, AuthError, type TotpSecret } from '@/core/people/accountWords'
import { enrollTotp, generateTotpSecret, reauthenticateWithPassword } from '@/platform/accounts'
import { Enrollment, enrollmentStart } from './Enrollment'
import { forgetTotpSecret } from './pendingTotpSecret'

vi.mock('@/platform/accounts')

const inSeconds = (seconds: number) => new Date(Date.now() + seconds * 1000).toISOString()
const refusal = (code: AuthCode) => new AuthError(code)

/**
 * Each call yields a new object, so comparing secrets with === tells a reused one from a newly
 * generated one.
 */
function issueSecrets(lifeSeconds: number) {
  vi.mocked(generateTotpSecret).mockImplementation(
    async () =>
      ({ secretKey: crypto.randomUUID(), enrollmentCompletionDeadline: inSeconds(lifeSeconds) }) as TotpSecret,
  )
}

async function openWizard(minutesSinceSignIn = 3, uid = 'ola') {
  const account = { uid, signedInAt: inSeconds(-minutesSinceSignIn * 60) } as Account
  // The callback names show before it is declared. That works because the constructor reports
  // nothing; the first report comes from start().
  const wizard = { state: enrollmentStart, enrollment: new Enrollment(account, (state) => show(state)) }
  const show = (state: typeof enrollmentStart): void => void (wizard.state = state)
  await wizard.enrollment.start()
  return wizard
}

beforeEach(() => {
  vi.resetAllMocks()
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  // Module state is not touched by the mock reset, so a secret left by one test would otherwise be
  // reused by the next.
  forgetTotpSecret()
  issueSecrets(600)
})

// The kept secret needs at least 60 seconds of life and the same uid: 600 s for ola passes, 59 s
// is one second short, and jan is not its owner.
test.each([
  [600, 'ola', true],
  [59, 'ola', false],
  [600, 'jan', false],
])('a secret with %i s left, reopened by %s, is shown again: %s', async (lifeSeconds, uid, isSame) => {
  issueSecrets(lifeSeconds)
  const first = await openWizard()
  const second = await openWizard(3, uid)
  expect(second.state.secret === first.state.secret).toBe(isSame)
})

test('after an old sign-in the password comes before any secret', async () => {
  const wizard = await openWizard(5)
  vi.mocked(reauthenticateWithPassword).mockRejectedValueOnce(refusal('auth/invalid-credential'))
  await wizard.enrollment.confirmIdentity('wrong')
  expect(wizard.state).toMatchObject({ step: 'haslo', secret: null, message: { kind: 'zleHaslo' } })
  await wizard.enrollment.confirmIdentity('right')
  expect(wizard.state).toMatchObject({ step: 'kod', message: null })
})

test('a code that met an old sign-in is sent again without retyping', async () => {
  const wizard = await openWizard()
  vi.mocked(enrollTotp).mockRejectedValueOnce(refusal('auth/requires-recent-login'))
  // Five digits send nothing, so the calls counted below are the full code and its repeat after
  // the password.
  await wizard.enrollment.typeCode('12345')
  await wizard.enrollment.typeCode('123456')
  expect(wizard.state.step).toBe('haslo')
  await wizard.enrollment.confirmIdentity('right')
  expect(vi.mocked(enrollTotp).mock.calls.map(([, code]) => code)).toEqual(['123456', '123456'])
  expect(wizard.state.step).toBe('gotowe')
})

test.each([
  ['auth/invalid-verification-code', 'zlyKod', true],
  ['auth/network-request-failed', 'siec', true],
  ['auth/code-expired', 'wygaslo', false],
] as const)('%s empties the field; the QR code stays unless it has expired', async (code, kind, staysSame) => {
  const wizard = await openWizard()
  vi.mocked(enrollTotp).mockRejectedValueOnce(refusal(code))
  await wizard.enrollment.typeCode('123456')
  expect(wizard.state).toMatchObject({ step: 'kod', code: '', message: { kind } })
  expect((await openWizard()).state.secret === wizard.state.secret).toBe(staysSame)
})
