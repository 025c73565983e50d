import { afterAll, afterEach, beforeAll, describe, expect, test, vi } from 'vitest'
import type { Account, PendingSecondFactor, ProviderConsent, TotpSecret } from '@/core/people/accountWords'
import { where } from '@/core/database/documents'
import { loginHistoryCollection, organizationPath, userPath } from '@/core/database/paths'
import { type StandInIdentityProvider, startStandInIdentityProvider } from '../testing/standInIdentityProvider'
import { startTestServer, type TestPerson, type TestServer } from '../testing/startTestServer'
import { totpCode } from './totp'

const password = 'tajne hasło 1'
const minute = 60_000

let server: TestServer
let provider: StandInIdentityProvider

beforeAll(async () => {
  provider = await startStandInIdentityProvider()
  const SUPER_ADMIN_EMAILS = 'owner@kelvo.example,second@kelvo.example'
  server = await startTestServer({ settings: { ...provider.environment, SUPER_ADMIN_EMAILS } })
})
afterAll(() => Promise.all([server.close(), provider.close()]))
afterEach(() => vi.restoreAllMocks())

const ask = async (person: TestPerson | null, route: string, body?: object) =>
  (await server.call(person, `/accounts/${route}`, body)).answer
const moveClock = (ms: number) => vi.spyOn(Date, 'now').mockReturnValue(Date.now() + ms)

async function postFrom(origin: string, url: string, payload: object) {
  return (await server.app.inject({ method: 'POST', url, payload, remoteAddress: origin })).json()
}

describe('by password', () => {
  test('opens a session that is not stored as it is handed out, and the sign-out ends and logs it', async () => {
    const { uid, email } = await server.addPerson('anna', {}, password)
    const { token, account } = await ask(null, 'sign-in', { email: ' Anna@Kelvo.example', password })
    const anna = { uid, email, token: token as string }
    expect(account).toMatchObject({ uid, email, emailVerified: true, providers: ['password'], secondFactors: [] })
    expect(await server.accounts.checkToken(anna.token)).toMatchObject({ uid, isEnded: false, visit: null })
    expect(JSON.stringify((await server.pool.query('select * from account_sessions')).rows)).not.toContain(token)

    await ask(anna, 'sign-out')
    expect(await ask(anna, 'current')).toMatchObject({ code: 'auth/user-token-expired' })
    const history = await server.documents.list([loginHistoryCollection], [where('email', '==', email)])
    expect(history).toMatchObject([{ type: 'logout', orgId: 'biuro', name: 'anna' }])
  })

  test('an unknown address, a wrong password and a login without one are refused alike', async () => {
    await server.addPerson('bez-hasla')
    await server.addPerson('z-haslem', {}, password)
    for (const name of ['nikt', 'bez-hasla', 'z-haslem']) {
      const answer = await ask(null, 'sign-in', { email: `${name}@kelvo.example`, password: '' })
      expect(answer.code).toBe('auth/invalid-credential')
    }
  })

  test('guesses sent at once get five tries, and lock that address out only from their origin', async () => {
    const { email } = await server.addPerson('cel', {}, password)
    const guess = () => postFrom('10.0.0.1', '/accounts/sign-in', { email, password: 'złe' })
    const answers = await Promise.all(Array.from({ length: 12 }, guess))
    expect(answers.filter(({ code }) => code === 'auth/invalid-credential')).toHaveLength(5)

    expect((await postFrom('10.0.0.1', '/accounts/sign-in', { email, password })).code).toBe('auth/too-many-requests')
    const wait = await postFrom('10.0.0.1', '/fn/checkLoginAllowed', { email })
    expect(wait.blocked).toBe(true)
    expect(wait.retryAfterSeconds).toBeGreaterThan(600)

    for (let report = 0; report < 6; report++) await postFrom('10.0.0.2', '/fn/recordFailedLogin', { email })
    expect(await postFrom('10.0.0.2', '/accounts/sign-in', { email, password })).toHaveProperty('token')
  })

  test('one origin that tries many addresses is stopped, and right passwords do not count against it', async () => {
    const { email } = await server.addPerson('biurowy', {}, password)
    vi.spyOn(server.settings, 'LIMIT_SIGN_IN_FAILURES_PER_ORIGIN', 'get').mockReturnValue(2)
    const codes = []
    for (const address of [email, email, email, 'a@x.pl', 'b@x.pl', 'c@x.pl']) {
      codes.push((await postFrom('10.0.0.3', '/accounts/sign-in', { email: address, password })).code)
    }
    const wrong = 'auth/invalid-credential'
    expect(codes).toEqual([undefined, undefined, undefined, wrong, wrong, 'auth/too-many-requests'])
  })

  test('a blocked account cannot sign in, and its old session stays ended after the block is lifted', async () => {
    const person = await server.addPerson('zablokowany', {}, password)
    await server.documents.update(userPath(person.uid), { isBlocked: true })
    expect((await ask(null, 'sign-in', { email: person.email, password })).code).toBe('auth/user-disabled')

    await server.documents.update(userPath(person.uid), { isBlocked: false })
    expect(await ask(null, 'sign-in', { email: person.email, password })).toHaveProperty('token')
    expect((await ask(person, 'reauthenticate', { password })).code).toBe('auth/user-token-expired')
  })

  test("the accounts library's own endpoints are not served", async () => {
    for (const url of ['/api/auth/sign-up/email', '/accounts/sign-up/email']) {
      expect((await server.app.inject({ method: 'POST', url, payload: {} })).statusCode).toBe(404)
    }
  })
})

describe('with a second factor', () => {
  async function enrolled(name: string, profile = {}) {
    const person = await server.addPerson(name, profile, password)
    const { ticket, secretKey } = (await ask(person, 'second-factor/secret')) as unknown as TotpSecret
    const enrol = (code: string) => ask(person, 'second-factor/enroll', { ticket, code, displayName: 'Telefon' })
    expect((await enrol('12345')).code).toBe('auth/invalid-verification-code')
    const usedCode = await totpCode(secretKey)
    const account = (await enrol(usedCode)).account as Account
    return { person, secretKey, usedCode, account, nextCode: await totpCode(secretKey, Date.now() + 30_000) }
  }

  test('switching it on ends the sessions that have not proved it', async () => {
    const { uid } = await server.addPerson('okradziony', {}, password)
    const [holder, thief] = [await server.accounts.openSession(uid), await server.accounts.openSession(uid)]
    const person = { uid, email: 'okradziony@kelvo.example', token: holder }
    const { ticket, secretKey } = (await ask(person, 'second-factor/secret')) as unknown as TotpSecret
    await ask(person, 'second-factor/enroll', { ticket, code: await totpCode(secretKey), displayName: 'Telefon' })
    expect(await server.accounts.checkToken(holder)).toMatchObject({ hasSecondFactor: true })
    expect(await server.accounts.checkToken(thief)).toBeNull()
  })

  async function startSignIn({ email }: TestPerson) {
    const answer = await ask(null, 'sign-in', { email, password })
    expect(answer).toMatchObject({ code: 'auth/multi-factor-auth-required', pendingSecondFactor: { email } })
    expect(answer).not.toHaveProperty('token')
    const { ticket } = answer.pendingSecondFactor as PendingSecondFactor
    return (code: string) => ask(null, 'second-factor/sign-in', { ticket, code })
  }

  test('codes are those of RFC 6238', async () => {
    expect(await totpCode('GEZDGNBVGY3TQOJQGEZDGNBVGY3TQOJQ', 1_111_111_109_000)).toBe('081804')
  })

  test('a code opens the account once, and the key is stored encrypted', async () => {
    const { person, secretKey, usedCode, nextCode } = await enrolled('dwa')
    const send = await startSignIn(person)
    expect((await send(usedCode)).code).toBe('auth/invalid-verification-code')
    expect(await send(nextCode)).toMatchObject({ account: { secondFactors: [{ displayName: 'Telefon' }] } })
    expect((await send(nextCode)).code).toBe('auth/invalid-multi-factor-session')
    expect((await (await startSignIn(person))(nextCode)).code).toBe('auth/invalid-verification-code')
    expect(JSON.stringify((await server.pool.query('select * from account_second_factors')).rows)).not.toContain(
      secretKey,
    )
  })

  test('giving the password again brings no new tries, and a waiting sign-in runs out', async () => {
    const { person, nextCode } = await enrolled('zgadywany')
    for (let tries = 0; tries < 5; tries++) await (await startSignIn(person))('x')
    const send = await startSignIn(person)
    expect((await send(nextCode)).code).toBe('auth/too-many-requests')
    moveClock(6 * minute)
    expect((await send(nextCode)).code).toBe('auth/invalid-multi-factor-session')
  })

  test('enrolling needs a recent sign-in and a confirmed address', async () => {
    const email = 'nowy@kelvo.example'
    const { uid } = await server.accounts.createAccount({ email, password, name: '', emailVerified: false })
    const person = { uid, email, token: await server.accounts.openSession(uid) }
    await server.pool.query(
      `update account_sessions set "confirmedAt" = now() - interval '6 minutes' where "userId" = $1`,
      [uid],
    )
    expect((await ask(person, 'second-factor/secret')).code).toBe('auth/requires-recent-login')
    expect((await ask(person, 'reauthenticate', { password: 'złe' })).code).toBe('auth/invalid-credential')
    await ask(person, 'reauthenticate', { password })
    expect((await ask(person, 'second-factor/secret')).code).toBe('auth/unverified-email')
  })

  test('only its holder removes a factor, and not while his office requires it', async () => {
    const { person, account } = await enrolled('wymagany', { orgId: 'surowe' })
    const remove = (who: TestPerson) => ask(who, 'second-factor/remove', { factorId: account.secondFactors[0].id })
    expect((await remove(await server.addPerson('obcy'))).code).toBe('auth/multi-factor-info-not-found')
    await server.documents.set(organizationPath('surowe'), { name: 'Surowe', require2FA: true })
    expect((await remove(person)).code).toBe('auth/operation-not-allowed')
    await server.documents.update(organizationPath('surowe'), { require2FA: false })
    expect(await remove(person)).toMatchObject({ account: { secondFactors: [] } })
  })

  test('an operator lets somebody in who has lost his phone, and ends the sessions on it', async () => {
    const { person } = await enrolled('zgubiony')
    await server.accounts.removeSecondFactors(person.uid)
    expect((await server.accounts.checkToken(person.token))?.isEnded).toBe(true)
    expect(await ask(null, 'sign-in', { email: person.email, password })).toHaveProperty('token')
  })

  test('the identity provider does not get round it', async () => {
    const { person } = await enrolled('oba')
    const answer = await ask(null, 'provider/sign-in', { idToken: provider.idTokenFor(person.email) })
    expect(answer.code).toBe('auth/multi-factor-auth-required')
  })
})

describe('through the identity provider', () => {
  async function consent(email: string) {
    const { url, verifier } = (await ask(null, 'provider/start')) as unknown as ProviderConsent
    const response = await fetch(url, { method: 'POST', body: new URLSearchParams({ email }), redirect: 'manual' })
    return { code: new URL(response.headers.get('location')!).searchParams.get('code'), verifier }
  }

  test('a new person gets an account, and the same one the next time', async () => {
    const email = 'ewa@example.com'
    const first = await ask(null, 'provider/sign-in', await consent(email))
    expect(first.account).toMatchObject({ email, emailVerified: true, providers: ['identity-provider'] })
    const ewa = { uid: (first.account as Account).uid, email, token: first.token as string }
    expect(await ask(null, 'provider/sign-in', await consent(email))).toMatchObject({ account: { uid: ewa.uid } })

    expect(await ask(ewa, 'provider/reauthenticate', await consent(email))).toHaveProperty('account')
    const asAnother = await ask(ewa, 'provider/reauthenticate', await consent('inna@example.com'))
    expect(asAnother.code).toBe('auth/invalid-credential')
  })

  test('a code is worthless without the verifier of the page that asked for it', async () => {
    const stolen = { ...(await consent('ofiara@example.com')), verifier: 'x'.repeat(43) }
    expect((await ask(null, 'provider/sign-in', stolen)).code).toBe('auth/invalid-credential')
  })

  test.each([
    ['another audience', { aud: 'other-app' }, 'auth/invalid-credential'],
    ['another issuer', { iss: 'https://elsewhere.example' }, 'auth/invalid-credential'],
    ['a past expiry', { exp: 1 }, 'auth/invalid-credential'],
    ['an unconfirmed address', { email_verified: false }, 'auth/unverified-email'],
    ["a mailbox that only resembles somebody's", { email: 'İna@example.com' }, 'auth/invalid-email'],
  ])('a token with %s is refused', async (_, claims, code) => {
    const idToken = provider.idTokenFor('falsz@example.com', claims)
    expect((await ask(null, 'provider/sign-in', { idToken })).code).toBe(code)
  })

  test("joins a confirmed account, but no unconfirmed one and no super administrator's address", async () => {
    const signIn = (email: string) => ask(null, 'provider/sign-in', { idToken: provider.idTokenFor(email) })
    const { uid, email } = await server.addPerson('potwierdzony')
    expect(await signIn(email)).toMatchObject({ account: { uid } })

    await server.addPerson('owner')
    await server.accounts.createAccount({ email: 'cudzy@kelvo.example', password, name: '', emailVerified: false })
    for (const name of ['cudzy', 'owner', 'second']) {
      expect((await signIn(`${name}@kelvo.example`)).code).toBe('auth/account-exists-with-different-credential')
    }
  })
})
