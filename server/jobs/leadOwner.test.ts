import { afterAll, beforeAll, expect, test } from 'vitest'
import { allRules } from '../access/allRules'
import { type Data, where } from '@/core/database/documents'
import { delegation, mail, ofAgent, openSampleWorld, pathOf, type SampleWorld } from '../access/testing/sampleWorld'

let world: SampleWorld
beforeAll(async () => {
  world = await openSampleWorld()
})
afterAll(() => world.close())

test('every collection that names clients says what becomes of its records with a new agent', () => {
  const silent = allRules.filter(
    ({ keys = [], lifecycle }) => keys.includes('leadId') && lifecycle.handOver === 'namesNoClient',
  )
  expect(silent.map(({ collection }) => collection)).toEqual([])
})

const owner = { ownerUid: 'agent', ownerEmail: mail('agent'), ownerName: 'Agent' }
const boss = { bossUid: 'agent', bossEmail: mail('agent'), bossName: 'Agent' }
const newOwner = { ownerUid: 'colleague', ownerEmail: mail('colleague') }
const newBoss = { bossUid: 'colleague', bossEmail: mail('colleague') }

/** What stands in a record after the client got another agent, and whether it goes with one who is deleted for good. */
const matters: [string, string, Data, Data, boolean][] = [
  ['an active deadline', 'hard_deadlines/own', { ...owner, status: 'active' }, newOwner, true],
  ['a closed one', 'hard_deadlines/done', { ...owner, status: 'done' }, owner, false],
  ["a claim's closed one", 'hard_deadlines/szk_case_x', { ...owner, status: 'done' }, newOwner, true],
  [
    "somebody else's deadline",
    'hard_deadlines/managers',
    { ownerUid: 'manager', status: 'active' },
    { ownerUid: 'manager' },
    true,
  ],
  [
    'an open question',
    'secretariat_requests/open',
    { ...boss, status: 'open', seenAt: '2026-01-01' },
    { ...newBoss, seenAt: null },
    true,
  ],
  ['a decided one', 'secretariat_requests/decided', { ...boss, status: 'approved' }, boss, false],
  ['an open order that nobody could do there', 'office_tasks/open', { ...boss, status: 'open' }, boss, true],
  ['a document to be signed', 'office_documents/sent', { ...owner, status: 'sent' }, newOwner, true],
  ['a signed one', 'office_documents/signed', { ...owner, status: 'signed' }, owner, false],
  ['a call to be returned', 'office_inbound/open', { ...boss, outcome: 'open' }, newBoss, true],
  [
    'a dictated reminder',
    'D/tasks/todo',
    { assignedTo: mail('agent'), status: 'todo' },
    { assignedTo: mail('colleague') },
    true,
  ],
  ['an open poll', 'office_polls/asked', { ...owner, status: 'open', participants: [] }, newOwner, true],
  ['a settled one', 'office_polls/settled', { ...owner, status: 'confirmed', participants: [] }, owner, false],
  ['a claim', 'szkody/case', ofAgent, { agentUid: 'colleague' }, false],
  ['a logged call', 'call_events/old', ofAgent, ofAgent, false],
]

test.each(matters)(
  '%s: who has it after a hand-over, and after the client is gone',
  async (_what, path, record, after, goes) => {
    const { documents } = world
    const read = () => documents.find<Data>(pathOf(path))
    const client = pathOf('klienci/moving')
    await documents.set(client, { ...ofAgent, name: 'Anna' })
    await documents.set(pathOf(path), { orgId: 'biuro', ...record, leadId: 'moving' })

    await documents.update(client, { deleted: true })
    expect(await read()).toMatchObject(record)
    await documents.update(client, { isSystemHidden: true })
    expect(!!(await read())?.clientGone).toBe(goes)
    await documents.update(client, { deleted: false, isSystemHidden: false })
    // The server notes on a deadline how its client works with the secretariat.
    const kept = { ...(await read()), secretariatMode: undefined }
    expect(kept).toEqual({ id: expect.any(String), orgId: 'biuro', ...record, leadId: 'moving' })

    await documents.update(client, { agentEmail: mail('colleague') })
    expect(await read()).toMatchObject(after)
  },
)

test('the deadlines of a client who is gone are in no list and ring nobody, and return with him', async () => {
  const { documents } = world
  const client = pathOf('klienci/gone')
  await documents.set(client, { ...ofAgent })
  await documents.set(pathOf('hard_deadlines/seen'), { ...owner, leadId: 'gone', status: 'active' })
  const seen = async () =>
    (await (await world.as('agent')).list(['hard_deadlines'], [where('ownerUid', '==', 'agent')])).some(
      ({ id }) => id === 'seen',
    )
  expect(await seen()).toBe(true)
  await documents.update(client, { deleted: true, isSystemHidden: true })
  expect(await seen()).toBe(false)
  await documents.update(client, { deleted: false, isSystemHidden: false })
  expect(await seen()).toBe(true)
})

const planner = { assistantUid: 'planner', assistantEmail: mail('planner'), assistantName: 'Ola' }
const nobody = { assistantUid: null, claimedBy: null }

/** Two assistants serve the agent, and one of them the colleague who gets his client. */
test.each([
  ['given to one who serves both', { assistantUid: 'assistant' }, true, newBoss],
  ['taken by her', { ...nobody, claimedBy: mail('assistant') }, true, newBoss],
  ['given to one who serves only him', planner, true, { ...boss, ...planner }],
  ['taken by that one', { ...nobody, claimedBy: mail('planner') }, true, { ...boss, claimedBy: mail('planner') }],
  ['that nobody has taken', nobody, true, { ...newBoss, ...nobody }],
  ['of somebody who has left', planner, false, { ...newBoss, ...nobody }],
])('an order %s is where somebody can do it', async (_what, holder, isThere, after) => {
  const { documents } = world
  await documents.set(pathOf('delegations/new'), delegation('assistant', ['clients'], newBoss))
  await documents.set(pathOf('klienci/ordered'), { ...ofAgent, name: 'Anna' })
  const task = { orgId: 'biuro', ...boss, status: 'open', leadId: 'ordered', ...holder }
  await documents.set(pathOf('office_tasks/ordered'), task)
  await documents.update(pathOf('D/users/agent'), { isBlocked: !isThere })
  await documents.update(pathOf('klienci/ordered'), { agentUid: 'colleague' })
  expect(await documents.find(pathOf('office_tasks/ordered'))).toMatchObject(after)
  await documents.update(pathOf('D/users/agent'), { isBlocked: false })
  await documents.delete(pathOf('delegations/new'))
})

test.each<[string, (profile: Data) => Data | null]>([
  ['is switched off', (profile) => ({ ...profile, isBlocked: true })],
  ['goes to another office', (profile) => ({ ...profile, orgId: 'inne' })],
  ['deletes his account', () => null],
])('an order that stayed with its adviser goes after its client when he %s', async (_what, left) => {
  const { documents } = world
  const profilePath = pathOf('D/users/agent')
  const profile = (await documents.find<Data>(profilePath))!
  await documents.set(pathOf('klienci/followed'), { ...ofAgent, name: 'Anna' })
  const task = { orgId: 'biuro', ...boss, status: 'open', leadId: 'followed', claimedBy: null, ...planner }
  await documents.set(pathOf('office_tasks/followed'), task)
  await documents.update(pathOf('klienci/followed'), { agentUid: 'colleague' })
  expect(await documents.find(pathOf('office_tasks/followed'))).toMatchObject({ ...boss, ...planner })
  const after = left(profile)
  await (after ? documents.set(profilePath, after) : documents.delete(profilePath))
  await world.work('freedTasks')
  expect(await documents.find(pathOf('office_tasks/followed'))).toMatchObject({ ...newBoss, ...nobody })
  await documents.set(profilePath, profile)
})

test('an order that already lies hidden with somebody whom nobody serves goes back to whoever gave it', async () => {
  const { documents } = world
  const hidden = { orgId: 'biuro', ...newBoss, createdBy: mail('agent'), leadId: 'x', status: 'open' }
  await documents.set(pathOf('office_tasks/hidden'), { ...hidden, ...planner })
  await documents.set(pathOf('office_tasks/orphan'), { ...hidden, ...planner, createdBy: mail('gone') })
  await documents.set(pathOf('office_tasks/alone'), { ...hidden, ...planner, createdBy: mail('manager') })
  expect(await documents.find(pathOf('office_tasks/hidden'))).toMatchObject({ bossUid: 'agent', ...planner })
  for (const id of ['orphan', 'alone'])
    expect(await documents.find(pathOf(`office_tasks/${id}`))).toMatchObject({ ...newBoss, ...nobody })
})

test('what an adviser let his manager and his secretariat do with a client ends with the hand-over', async () => {
  const { documents } = world
  const client = pathOf('klienci/opened')
  const choices = { revealedToManager: true, secretariatMode: 'shared' }
  await documents.set(client, { ...ofAgent, ...choices })
  await documents.update(client, { agentEmail: mail('agent').toUpperCase(), status: 'Kontakt' })
  expect(await documents.find(client)).toMatchObject(choices)
  await documents.update(client, { agentEmail: mail('colleague') })
  expect(Object.keys((await documents.find<Data>(client))!)).not.toEqual(expect.arrayContaining(Object.keys(choices)))
})
