// The client's services for delegations and presence, against the real server and its rights.
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import * as paths from '@/core/database/paths'
import type { Lead } from '@/core/records/lead'
import type { Delegation, SubstituteConsent } from '@/core/records/secretariat'
import { warsawDateInDays, warsawToday } from '@/core/time/today'
import { fetchPresence, isPresenceActive, writePresence } from '@/messaging/presence'
import { runTransaction } from '@/platform/database'
import {
  grantDelegation,
  grantSubstitution,
  listenAssistantDelegations,
  revokeDelegation,
  setDelegationIntake,
  setLeadSecretariatMode,
  syncDelegationMirrors,
} from '@/secretariat/delegations'
import { actorOf } from '@server/access/identify'
import temporaryAccess from '@server/jobs/temporaryAccess'
import { startTestServer, type TestServer } from '@server/testing/startTestServer'
import { closeTabsAnd, openTabAs } from '../support/officeTabs'

let server: TestServer
let people = 0

beforeAll(async () => {
  server = await startTestServer()
})

afterAll(() => closeTabsAnd(server))

async function signIn(orgId = 'biuro') {
  const person = await server.addPerson(`person${++people}`, { orgId })
  return { ...person, db: openTabAs(server.url, person) }
}

async function adviserAndAssistant(assistantsOffice = 'biuro') {
  const [boss, assistant] = [await signIn(), await signIn(assistantsOffice)]
  const mirrorPath = [paths.delegationMirrorsCollection, paths.delegationMirrorDocId(boss.email, assistant.uid)]
  return {
    boss,
    assistant,
    mirrorPath,
    async grant(scope = {}, substitution?: Pick<SubstituteConsent, 'startsAt' | 'expiresAt' | 'replacingEmail'>) {
      const terms = [boss, assistant, 'biuro', scope, boss.email] as const
      if (!substitution) return void (await grantDelegation(boss.db, ...terms))
      const replaced = { ...substitution, replacingUid: 'away' }
      await runTransaction(boss.db, (tx) => grantSubstitution(tx, [...terms], replaced))
    },
    stored: () =>
      server.documents.find<Delegation>([paths.delegationsCollection, paths.delegationDocId(boss.uid, assistant.uid)]),
    mirror: () => server.documents.find(mirrorPath),
  }
}

const untilTomorrow = () => ({ expiresAt: warsawDateInDays(1), replacingEmail: 'away@kelvo.example' })

test('a grant reaches the assistant, a revocation takes it away, and a new grant keeps the intake', async () => {
  const { boss, assistant, grant, stored, mirror } = await adviserAndAssistant()
  let served: Delegation[] = []
  listenAssistantDelegations(assistant.db, assistant.uid, (list) => (served = list))

  await grant({ finance: true })
  const scope = { calendar: true, notes: true, clients: true, finance: true }
  await vi.waitFor(() => expect(served).toMatchObject([{ bossEmail: boss.email, scope }]), 10_000)

  await setDelegationIntake(boss.db, served[0], 'selected', boss.email)
  await revokeDelegation(boss.db, boss.uid, assistant.uid, boss.email)
  await vi.waitFor(() => expect(served).toEqual([]), 10_000)
  expect(await mirror()).toMatchObject({ status: 'revoked' })

  await grant()
  expect(await stored()).toMatchObject({
    status: 'active',
    revokedAt: null,
    intake: 'selected',
    scope: { finance: false },
  })
})

test('a grant to somebody of another office is refused whole', async () => {
  const { grant, mirror } = await adviserAndAssistant('inne')
  await expect(grant()).rejects.toMatchObject({ code: 'permission-denied' })
  expect(await mirror()).toBeNull()
})

test('a plain grant ends being temporary, and a substitution does not shorten it again', async () => {
  const { grant, stored } = await adviserAndAssistant()
  await grant({}, untilTomorrow())
  expect(await stored()).toMatchObject({ temporary: true, ...untilTomorrow() })
  await grant({ finance: true })
  await grant({}, untilTomorrow())
  expect(await stored()).toMatchObject({ temporary: null, expiresAt: null, scope: { finance: true } })
})

test('a substitution is revoked after its last day, not on it', async () => {
  const { grant, stored, mirror } = await adviserAndAssistant()
  await grant({}, { expiresAt: '2099-03-10', replacingEmail: 'away@kelvo.example' })
  await temporaryAccess.run?.({ ...server, now: new Date('2099-03-10T23:50+01:00') })
  expect(await stored()).toMatchObject({ status: 'active' })
  await temporaryAccess.run?.({ ...server, now: new Date('2099-03-11T00:05+01:00') })
  expect([await stored(), await mirror()]).toMatchObject([{ status: 'revoked' }, { status: 'revoked' }])
})

test('a second consent shortens no other, and each gives its scope until its own day', async () => {
  const { assistant, grant, stored, mirror } = await adviserAndAssistant()
  const forColleague = (expiresAt: string) => ({ expiresAt, replacingEmail: 'away@kelvo.example' })
  const seen = async () => {
    const { scope, expiresAt, status } = (await stored())!
    return [expiresAt, status, scope.clients]
  }
  await grant({ clients: false }, forColleague('2099-03-16'))
  await grant({ clients: true }, forColleague('2099-03-10'))
  expect(await seen()).toEqual(['2099-03-10', 'active', true])
  await temporaryAccess.run?.({ ...server, now: new Date('2099-03-11T00:05+01:00') })
  expect(await seen()).toEqual(['2099-03-16', 'active', false])
  expect(await mirror()).toMatchObject({ assistantUid: assistant.uid, status: 'active', scope: { clients: false } })
  await temporaryAccess.run?.({ ...server, now: new Date('2099-03-17T00:05+01:00') })
  expect(await seen()).toEqual(['2099-03-16', 'revoked', false])
})

test('a consent holds from its first day, and until then neither widens nor shortens another', async () => {
  const { assistant, boss, grant, stored } = await adviserAndAssistant()
  const forColleague = { replacingEmail: 'away@kelvo.example' }
  const served = async (day: string) =>
    (await actorOf(assistant, server.documents, new Date(`${day}T12:00+01:00`)))
      .advisersServed('clients', 'calendar')
      .map(({ bossUid, scope }) => [bossUid === boss.uid, scope.clients])
  await grant({ clients: true }, { ...forColleague, startsAt: '2099-03-05', expiresAt: '2099-03-08' })
  expect([await served('2099-03-04'), await served('2099-03-05')]).toEqual([[], [[true, true]]])
  await grant({ clients: false }, { ...forColleague, startsAt: warsawToday(), expiresAt: '2099-03-10' })
  expect(await stored()).toMatchObject({ startsAt: null, expiresAt: '2099-03-10', scope: { clients: false } })

  for (const [day, clients] of [
    ['04', false],
    ['05', true],
    ['09', false],
  ] as const) {
    await temporaryAccess.run?.({ ...server, now: new Date(`2099-03-${day}T00:05+01:00`) })
    expect(await served(`2099-03-${day}`), day).toEqual([[true, clients]])
  }
})

test('a consent that ended last night takes no other with it when a new one comes', async () => {
  const { boss, assistant, grant, stored } = await adviserAndAssistant()
  const until = (expiresAt: string) => ({ expiresAt, replacingEmail: 'away@kelvo.example' })
  await grant({}, until('2099-03-16'))
  const { consents } = (await stored())!
  const ended = { expiresAt: warsawDateInDays(-1) }
  await server.documents.update([paths.delegationsCollection, paths.delegationDocId(boss.uid, assistant.uid)], {
    ...ended,
    consents: [{ ...consents![0], ...ended }, ...consents!],
  })
  await grant({}, until('2099-03-10'))
  expect((await stored())!.consents!.map(({ expiresAt }) => expiresAt)).toEqual(['2099-03-10', '2099-03-16'])
})

test('only a missing mirror is written again', async () => {
  const { boss, grant, mirror, mirrorPath } = await adviserAndAssistant()
  await grant()
  expect(await syncDelegationMirrors(boss.db, boss)).toBe(0)
  await server.documents.delete(mirrorPath)
  expect(await syncDelegationMirrors(boss.db, boss)).toBe(1)
  expect(await mirror()).toMatchObject({ status: 'active', scope: { calendar: true } })
})

test.each([
  ['private', 'private', 'KLIENT WYŁĄCZONY', 0],
  ['PRIVATE', null, 'cofnięte do domyślnego', 1],
])('the mode %s is stored as %s and decides what the assistant sees', async (mode, secretariatMode, headline, seen) => {
  const { boss, assistant, grant } = await adviserAndAssistant()
  await grant()
  const id = await server.documents.add([paths.leadsCollection], { agentUid: boss.uid, orgId: 'biuro' })
  await setLeadSecretariatMode(boss.db, id, mode, boss.email)

  expect(await server.documents.find<Lead>(paths.leadPath(id))).toMatchObject({
    secretariatMode,
    history: [{ type: 'system', content: expect.stringContaining(headline), user: boss.email }],
  })
  expect(await (await server.documentsOf(assistant)).count([paths.leadsCollection])).toBe(seen)
})

test('a heartbeat shows to the own office only, for five minutes', async () => {
  const [anna, colleague, stranger] = [await signIn(), await signIn(), await signIn('inne')]
  await writePresence(anna.db, {
    email: ` ${anna.email.toUpperCase()}`,
    name: 'A'.repeat(250),
    avatarUrl: '',
    orgId: 'biuro',
  })

  const { [anna.email]: beat } = await fetchPresence(colleague.db, { orgId: 'biuro' })
  expect(beat).toMatchObject({ name: 'A'.repeat(200), avatarUrl: null })
  const after = (seconds: number) => isPresenceActive(beat.lastActive, Date.parse(beat.lastActive) + seconds * 1000)
  expect([after(299), after(300), isPresenceActive('never')]).toEqual([true, false, false])
  expect(await fetchPresence(stranger.db, { orgId: 'biuro' })).toEqual({})
})
