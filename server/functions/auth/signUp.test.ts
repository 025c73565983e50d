import { afterAll, afterEach, beforeAll, expect, test, vi } from 'vitest'
import { organizationPath, privateUsersCollection, userPath } from '@/core/database/paths'
import type { UserProfile } from '@/core/records/user'
import { isRealOfficeId } from '@/core/people/roles'
import { ProviderFailure } from '../../providers/contract'
import { startTestServer, type TestPerson, type TestServer } from '../../testing/startTestServer'

let server: TestServer

beforeAll(async () => {
  server = await startTestServer({ settings: { ACTIVATION_MASTER_CODE: '135790', LOG_LEVEL: 'silent' } })
})
afterAll(() => server.close())
afterEach(() => vi.restoreAllMocks())

const profileOf = ({ uid }: TestPerson) => server.documents.find<UserProfile>(userPath(uid))
const register = (person: TestPerson, form: object = {}) =>
  server.call(person, 'registerOrgAndProfile', { accountType: 'individual', name: 'Jan Nowak', ...form })
const activate = async (person: TestPerson, code: string) =>
  (await server.call(person, 'activateAccount', { code })).status

async function unconfirmed(name: string): Promise<TestPerson> {
  const { uid, email } = await server.accounts.createAccount({ email: `${name}@x.pl`, name, emailVerified: false })
  return { uid, email, token: await server.accounts.openSession(uid) }
}

async function codeSentTo(phone: string): Promise<string> {
  return (await server.outbox()).find(({ to }) => to === phone)!.text.match(/\d{6}/)![0]
}

test.each(['Biuro Łąka', 'Ind', 'Ασφάλεια'])('the office "%s" gets a real id and its manager', async (companyName) => {
  const person = await server.addPerson(`zalozyciel${companyName.length}`, null)
  await register(person, { accountType: 'agency', companyName, phone: '600 100 200' })
  const profile = await profileOf(person)
  expect(profile).toMatchObject({ role: 'Manager Zespołu', email: person.email })
  expect(profile).not.toHaveProperty('smsActivationCode')
  expect(isRealOfficeId(profile!.orgId)).toBe(true)
  const office = await server.documents.find(organizationPath(profile!.orgId))
  expect(office).toMatchObject({ name: companyName, ownerEmail: person.email })
})

test('a login made by a manager founds no office of its own, but may work alone', async () => {
  const { uid, email } = await server.accounts.createAccount({
    email: 'zalozone@x.pl',
    name: 'Ewa',
    emailVerified: false,
    createdBy: 'menadzer',
  })
  const person = { uid, email, token: await server.accounts.openSession(uid) }
  const statuses = []
  for (const accountType of ['agency', 'individual'])
    statuses.push((await register(person, { accountType, companyName: 'Drugie' })).status)
  expect(statuses).toEqual([403, 200])
})

test('who works alone gets no office, and registers only once', async () => {
  const person = await server.addPerson('solista', null)
  const attempts = await Promise.all([1, 2].map(() => register(person, { companyName: 'Wpisane wcześniej' })))
  expect(attempts.map(({ status }) => status).sort()).toEqual([200, 409])
  expect(await profileOf(person)).toMatchObject({ role: 'Doradca', orgId: expect.stringMatching(/^ind_/) })
  const privateData = await server.documents.find([privateUsersCollection, person.uid])
  expect(privateData).toMatchObject({ supportPin: expect.stringMatching(/^[1-9]\d\d-\d{3}$/) })
})

test('an unconfirmed account is shut until its SMS code is given, which the profile does not hold', async () => {
  const person = await unconfirmed('sms')
  await register(person, { phone: '601 000 001' })
  const code = await codeSentTo('+48601000001')
  const mark = (await profileOf(person))!.smsActivationCode!
  expect((await server.call(person, 'findUserByEmail', { email: 'a@x.pl' })).status).toBe(403)

  expect(await activate(person, mark)).toBe(400)
  expect(await activate(person, code)).toBe(200)
  expect(await profileOf(person)).toMatchObject({ isLegacyVerified: true, status: 'active' })
  expect((await server.call(person, 'findUserByEmail', { email: 'a@x.pl' })).status).toBe(200)
})

test('after five wrong tries not even the master code passes; a new code to a new number does', async () => {
  const person = await unconfirmed('literowka')
  await register(person, { phone: '601000002' })
  for (let tries = 0; tries < 5; tries++) await activate(person, 'x')
  expect(await activate(person, '135790')).toBe(429)

  const resend = async () => (await server.call(person, 'resendActivationSms', { newPhone: '601000003' })).status
  expect(await resend()).toBe(429)
  await server.counters.clear(['activation-pause', person.uid])
  expect(await resend()).toBe(200)
  expect(await profileOf(person)).toMatchObject({ phone: '601000003' })
  expect(await activate(person, await codeSentTo('+48601000003'))).toBe(200)
})

test('a code runs out after ten minutes; the master code does not', async () => {
  const person = await unconfirmed('powolny')
  await register(person, { phone: '601000004' })
  const code = await codeSentTo('+48601000004')
  vi.spyOn(Date, 'now').mockReturnValue(Date.now() + 11 * 60_000)
  expect([await activate(person, code), await activate(person, '135790')]).toEqual([400, 200])
})

test('when the SMS cannot be sent, no profile is left waiting for it', async () => {
  const person = await unconfirmed('pechowiec')
  vi.spyOn(server.providers.sms, 'send').mockRejectedValue(new ProviderFailure('down'))
  expect((await register(person, { phone: '601000005' })).status).toBe(502)
  expect(await profileOf(person)).toBeNull()
})
