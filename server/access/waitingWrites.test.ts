// What was written without a connection, when the account is out of order by the time the device comes back.
import { afterAll, afterEach, beforeAll, expect, test, vi } from 'vitest'
import type { TotpSecret } from '@/core/people/accountWords'
import { leadPath, organizationPath, userPath } from '@/core/database/paths'
import type { Lead } from '@/core/records/lead'
import {
  clearDatabaseCache,
  type Database,
  onConnectionChange,
  onLateRefusal,
  updateDocument,
} from '@/platform/database'
import { FaultyLine } from '../../tests/support/faultyLine'
import { closeTab, openTab } from '../../tests/support/nodeTabs'
import { totpCode } from '../accounts/totp'
import { startTestServer, type TestPerson, type TestServer } from '../testing/startTestServer'

let server: TestServer
let line: FaultyLine
const tabs: Database[] = []

beforeAll(async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  server = await startTestServer()
  line = await new FaultyLine(Number(new URL(server.url).port)).open()
})
afterEach(() => tabs.splice(0).forEach(closeTab))
afterAll(async () => {
  await line.close()
  await server.close()
  vi.restoreAllMocks()
})

/** The same phone, whoever signs in on it. */
function phoneOf({ uid, token }: TestPerson): Database {
  const db = openTab(line.address, uid, 'phone', token)
  tabs.push(db)
  return db
}

const clientOf = ({ uid }: TestPerson) => server.documents.find<Lead>(leadPath(uid))
const soon = <T>(look: () => T) => expect.poll(look, { timeout: 15_000 })
const said = { needs: 'Prosi o telefon jutro' }

/** An adviser with a client, and his phone, on which a note about that client waits. */
async function onTheRoad(name: string) {
  const person = await server.addPerson(name, { orgId: name, role: 'Manager Zespołu' })
  await server.documents.set(organizationPath(name), { name })
  const client = { name: 'Jan Sobol', orgId: name, agentUid: person.uid, agentEmail: person.email }
  await server.documents.set(leadPath(person.uid), client)
  line.set('down')
  const phone = phoneOf(person)
  const [refused, states] = [vi.fn(), [] as boolean[]]
  onLateRefusal(phone, refused)
  onConnectionChange(phone, (isOnline) => states.push(isOnline))
  await updateDocument(phone, leadPath(person.uid), said)
  async function comesBackAndWaits() {
    line.set('up')
    await soon(() => states).toEqual([false, true, false])
  }
  return { person, phone, refused, comesBackAndWaits }
}

async function enrol(person: TestPerson): Promise<void> {
  const ask = async (route: string, body?: object) =>
    (await server.call(person, `/accounts/second-factor/${route}`, body)).answer
  const { ticket, secretKey } = (await ask('secret')) as unknown as TotpSecret
  await ask('enroll', { ticket, code: await totpCode(secretKey), displayName: 'Telefon' })
}

test('it waits while the office demands a second factor that he lacks, and goes out when he has it', async () => {
  const { person, refused, comesBackAndWaits } = await onTheRoad('demanded')
  await server.documents.update(organizationPath('demanded'), { require2FA: true })
  await comesBackAndWaits()
  expect(await clientOf(person)).not.toHaveProperty('needs')
  await enrol(person)
  await soon(() => clientOf(person)).toMatchObject(said)
  expect(refused).not.toHaveBeenCalled()
})

test('whoever demands it of everybody on the road himself loses nothing of what he wrote after that', async () => {
  const { person, phone, refused, comesBackAndWaits } = await onTheRoad('strict')
  await updateDocument(phone, organizationPath('strict'), { require2FA: true })
  await updateDocument(phone, leadPath(person.uid), { phone: '601234567' })
  await comesBackAndWaits()
  expect(await clientOf(person)).toMatchObject(said)
  expect(await clientOf(person)).not.toHaveProperty('phone')
  await enrol(person)
  await soon(() => clientOf(person)).toMatchObject({ phone: '601234567' })
  expect(refused).not.toHaveBeenCalled()
})

test('after a sign-out everywhere it waits for his next sign-in, whoever uses the phone meanwhile', async () => {
  const { person, phone, refused, comesBackAndWaits } = await onTheRoad('lost')
  await server.call(person, 'wylogujWszedzie')
  await comesBackAndWaits()
  await clearDatabaseCache(phone)

  const colleague = await server.addPerson('colleague', { orgId: 'lost' })
  const his = phoneOf(colleague)
  await updateDocument(his, userPath(colleague.uid), { phone: '601' })
  await clearDatabaseCache(his)
  expect(await clientOf(person)).not.toHaveProperty('needs')

  phoneOf({ ...person, token: await server.accounts.openSession(person.uid) })
  await soon(() => clientOf(person)).toMatchObject(said)
  expect(refused).not.toHaveBeenCalled()
})

test('whoever has been blocked meanwhile is refused', async () => {
  const { person, refused } = await onTheRoad('blocked')
  await server.documents.update(userPath(person.uid), { isBlocked: true })
  line.set('up')
  await soon(() => refused.mock.lastCall).toMatchObject([{ error: { code: 'permission-denied' } }])
})
