/*
 * Checks on a running test server which way `reach` takes to a person: a push, a mail or a message
 * in the messenger. The push and mail services are replaced by `take`, which refuses those named
 * in `refusing` and notes the others in `got`. Both are shared by all tests, and the first test
 * counts on finding them empty.
 */
import { afterAll, beforeAll, expect, test } from 'vitest'
import { where } from '@/core/database/documents'
import { dataPath, messagesCollection, userPath } from '@/core/database/paths'
import type { ChatMessage } from '@/core/records/messages'
import type { UserProfile } from '@/core/records/user'
import { ProviderFailure } from './providers/contract'
import { reach } from './reach'
import { startTestServer, type TestServer } from './testing/startTestServer'

let server: TestServer
const refusing = new Set<string>()
const got: string[] = []

function take(service: string): Promise<never[]> {
  if (refusing.has(service)) throw new ProviderFailure(`${service}: 403`)
  // Reached only when the service did not refuse, so `got` lists what was delivered and not what
  // was tried.
  got.push(service)
  // For the push service an empty list means that no token is dead.
  return Promise.resolve([])
}

beforeAll(async () => {
  server = await startTestServer({
    settings: { LOG_LEVEL: 'silent', LIMIT_PUSHES_PER_DAY: '1' },
    providers: { push: { send: () => take('push') }, email: { send: async () => String(await take('email')) } },
  })
})
afterAll(() => server.close())

test('beyond the limit of whoever causes it a message is written, and the phone stays quiet', async () => {
  const { uid, email } = await server.addPerson('flooded', { fcmToken: 'phone' })
  const person = await server.documents.find<UserProfile>(userPath(uid))
  const tell = () => reach(server, person, { type: 'x', title: 'Termin', body: 'Jutro' }, { causedBy: 'eager' })
  // The awaits run one after the other: the first call uses up the one push a day that the
  // settings allow 'eager', and the second is beyond it.
  expect([await tell(), await tell()]).toEqual(['rung', 'written'])
  // Works off whatever the written message has queued, so the next line also proves that it did
  // not ring the phone later.
  await server.jobs.workQueue()
  expect(got).toEqual(['push'])
  expect(await writtenTo(email)).toMatchObject([{ text: 'Termin\nJutro' }])
})

test.each([
  ['is rung while the push service works', [], true, 'rung', ['push']],
  ['reads it in the messenger while it refuses', ['push'], false, 'written', []],
  ['gets a mail while it refuses, where one was written', ['push'], true, 'mailed', ['email']],
  ['reads it in the messenger while every service refuses', ['push', 'email'], true, 'written', []],
] as const)('a colleague %s', async (what, refused, isMail, outcome, expected) => {
  // Each case gets a person of its own, named after its title without the spaces and commas, so
  // messages of earlier cases are not counted.
  const { uid, email } = await server.addPerson(what.replaceAll(/\W/g, ''), { fcmToken: 'phone' })
  const person = await server.documents.find<UserProfile>(userPath(uid))
  refused.forEach((service) => refusing.add(service))
  got.length = 0
  const byMail = isMail ? { to: email, subject: 'Termin', html: 'Jutro' } : undefined
  expect(await reach(server, person, { type: 'x', title: 'Termin', body: 'Jutro' }, { byMail })).toBe(outcome)
  expect(got).toEqual(expected)
  // A ring or a mail must leave no message behind as well.
  expect(await writtenTo(email)).toHaveLength(outcome === 'written' ? 1 : 0)
  refusing.clear()
})

function writtenTo(email: string) {
  return server.documents.list<ChatMessage>(dataPath(messagesCollection), [where('recipientEmail', '==', email)])
}
