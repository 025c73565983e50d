// Answering an invitation to the contact network, against the real server and its rights.
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { onRejectInvitation, onRequestLevelChange } from '@/app/handlers/contactHandlers'
import { dataPath, invitationsCollection, userPath } from '@/core/database/paths'
import type { Invitation, SessionUser, UserProfile } from '@/core/records/user'
import { handleAddContactToMyList, onAcceptInvitation, onRemovePartner } from '@/messaging/contactNetwork'
import { startTestServer, type TestPerson, type TestServer } from '@server/testing/startTestServer'
import { closeTabsAnd, openTabAs } from '../support/officeTabs'
import { page } from '../support/pageDatabase'

// Vitest hoists this call above the imports, so the factory loads its helper with a dynamic import
// instead of relying on a top-level binding.
vi.mock('@/platform/database', async (original) => (await import('../support/pageDatabase')).withPageDatabase(original))

let server: TestServer
let people: Record<'sender' | 'recipient', TestPerson>

beforeAll(async () => {
  server = await startTestServer()
  people = { sender: await server.addPerson('sender'), recipient: await server.addPerson('recipient') }
  vi.spyOn(console, 'error').mockImplementation(() => {})
})

afterAll(() => closeTabsAnd(server))

// Each row gives who acts, the stored status, the status expected afterwards and the toast. Only
// the recipient of a pending invitation changes anything; an accepted one stays accepted, and the
// sender's attempt leaves it pending.
test.each([
  ['recipient', 'pending', 'rejected', { message: 'Zaproszenie zostało odrzucone.' }],
  ['recipient', 'accepted', 'accepted', { type: 'error' }],
  ['sender', 'pending', 'pending', { type: 'error' }],
] as const)('the %s rejects an invitation that is %s', async (who, status, statusAfter, toast) => {
  const parties = { senderUid: people.sender.uid, recipientEmail: people.recipient.email }
  const id = await server.documents.add(dataPath(invitationsCollection), { ...parties, status })
  // The acting person's connection has to be in place before the handler runs, whereas the
  // invitation is written and read back through `server.documents`.
  page.db = openTabAs(server.url, people[who])
  const deps = { user: { uid: people[who].uid } as SessionUser, setAiToast: vi.fn(), requestConfirm: vi.fn() }
  await onRejectInvitation(deps, id)

  expect((await server.documents.find<Invitation>(dataPath(invitationsCollection, id)))?.status).toBe(statusAfter)
  // The nested array also fixes the count: exactly one toast, with one argument that contains the
  // listed fields.
  expect(deps.setAiToast.mock.calls).toMatchObject([[toast]])
})

test('a relation begins, changes and ends in both profiles at once, however an address is written', async () => {
  const [ewa, jan] = [await server.addPerson('ewa'), await server.addPerson('jan', { orgId: 'inne' })]
  // Besides building the user, this switches `page.db` to that person, so call it right before the
  // handler that person runs. The profile is read anew each time and therefore carries contacts
  // changed by earlier steps.
  const userOf = async (person: TestPerson) => {
    page.db = openTabAs(server.url, person)
    const profile = await server.documents.find<UserProfile>(userPath(person.uid))
    return { user: { ...profile, uid: person.uid, email: person.email } as SessionUser }
  }
  // Ewa's levels come first, then Jan's; a missing profile or contact list counts as an empty
  // array.
  const levels = async () => {
    const profiles = [ewa, jan].map(({ uid }) => server.documents.find<UserProfile>(userPath(uid)))
    return (await Promise.all(profiles)).map(
      (profile) => profile?.externalContacts?.map((one) => one.accessLevel) ?? [],
    )
  }
  const invitations = () => server.documents.list<Invitation>(dataPath(invitationsCollection))
  // Acts as Jan and leaves the page connected as him. Filtering by sender skips invitations left
  // by the earlier tests, and the record is read again to show its stored status.
  const accept = async (type: Invitation['type']) => {
    const invitation = (await invitations()).find((one) => one.type === type && one.senderUid === ewa.uid)!
    await onAcceptInvitation(await userOf(jan), invitation)
    return server.documents.find<Invitation>(dataPath(invitationsCollection, invitation.id))
  }

  const address = 'Jan@KELVO.example'
  const found = { uid: jan.uid, email: address, name: 'Jan', role: '', orgId: 'inne' }
  expect(await handleAddContactToMyList(await userOf(ewa), found, 'chat')).toBe(true)
  // Sending an invitation alone adds no contact on either side.
  expect(await levels()).toEqual([[], []])
  // What is left of a relation that ended on one side only.
  const left = { uid: jan.uid, email: address, name: 'Jan', accessLevel: 'full', addedAt: '' }
  await server.documents.update(userPath(ewa.uid), { externalContacts: [left] })
  expect(await accept('new_contact')).toMatchObject({ status: 'accepted' })
  // A single 'chat' for Ewa shows the old 'full' entry was replaced; appending would have given
  // ['full', 'chat'].
  expect(await levels()).toEqual([['chat'], ['chat']])

  // Confirms at once and keeps the resulting promise in `answered`, since the handlers are called
  // without awaiting them. Reading `answered` before it settles could show the state before the
  // change.
  const ask = (_question: string, onConfirm: () => unknown) => void (answered = Promise.resolve(onConfirm()))
  let answered: Promise<unknown> = Promise.resolve()
  onRequestLevelChange(
    { ...(await userOf(ewa)), requestConfirm: ask, setAiToast: vi.fn() },
    jan.email,
    jan.uid,
    'support',
  )
  // The request must be stored before `accept` searches for it by type.
  await answered
  await accept('level_change_request')
  expect(await levels()).toEqual([['support'], ['support']])

  // `userOf(ewa)` is needed again because `accept` left the page connected as Jan. The upper-case
  // address must still match, and her removal alone must empty both lists.
  onRemovePartner({ ...(await userOf(ewa)), requestConfirm: ask }, jan.email.toUpperCase())
  await answered
  expect(await levels()).toEqual([[], []])
})
