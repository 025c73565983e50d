// Answering an invitation to the contact network, against the real server and its rights.
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { onRejectInvitation } from '@/app/handlers/contactHandlers'
import { dataPath, invitationsCollection } from '@/core/paths'
import type { Invitation, SessionUser } from '@/core/records/user'
import { startTestServer, type TestPerson, type TestServer } from '@server/testing/startTestServer'
import { closeTabsAnd, openTabAs } from '../support/officeTabs'
import { page } from '../support/pageDatabase'

vi.mock('@/platform/database', async (original) => (await import('../support/pageDatabase')).withPageDatabase(original))

let server: TestServer
let people: Record<'sender' | 'recipient', TestPerson>

beforeAll(async () => {
  server = await startTestServer()
  people = { sender: await server.addPerson('sender'), recipient: await server.addPerson('recipient') }
  vi.spyOn(console, 'error').mockImplementation(() => {})
})

afterAll(() => closeTabsAnd(server))

test.each([
  ['recipient', 'pending', 'rejected', { message: 'Zaproszenie zostało odrzucone.' }],
  ['recipient', 'accepted', 'accepted', { type: 'error' }],
  ['sender', 'pending', 'pending', { type: 'error' }],
] as const)('the %s rejects an invitation that is %s', async (who, status, statusAfter, toast) => {
  const parties = { senderUid: people.sender.uid, recipientEmail: people.recipient.email }
  const id = await server.documents.add(dataPath(invitationsCollection), { ...parties, status })
  page.db = openTabAs(server.url, people[who])
  const deps = { user: { uid: people[who].uid } as SessionUser, setAiToast: vi.fn(), requestConfirm: vi.fn() }
  await onRejectInvitation(deps, id)

  expect((await server.documents.find<Invitation>(dataPath(invitationsCollection, id)))?.status).toBe(statusAfter)
  expect(deps.setAiToast.mock.calls).toMatchObject([[toast]])
})
