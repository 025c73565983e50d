/*
 * Checks a filled sample office through the eyes of its staff. One server is started and filled
 * once with 300 clients, and the tests then read from it without changing its records, so they
 * don't depend on their order. `leadsSeenBy` signs in as a named person and lists what that
 * person's rights let through, which makes the counts a test of access as well as of the data.
 */
import { afterAll, beforeAll, expect, test } from 'vitest'
import { not, where } from '@/core/database/documents'
import { ustalStanApk, ustawieniaApkUzytkownika } from '@/core/leads/needsState'
import { isSampleLead } from '@/core/leads/leadVocabulary'
import { dataPath, leadIndexCollection, organizationPath, usersCollection } from '@/core/database/paths'
import { callerPhoneKey } from '@/core/contact/phoneNumbers'
import type { LeadIndexRecord } from '@/core/records/lead'
import type { Organization } from '@/core/records/organization'
import type { UserProfile } from '@/core/records/user'
import { startTestServer, type TestServer } from '../testing/startTestServer'
import { fillDemoOffice } from './fillDemoOffice'
import { demoOrgId } from './staff'

let server: TestServer

beforeAll(async () => {
  server = await startTestServer()
  const owner = await server.addPerson('owner')
  await fillDemoOffice(server, { owner, password: 'sample-password', clientCount: 300 })
})

afterAll(() => server.close())

async function leadsSeenBy(name: string) {
  const profiles = await server.documents.list<UserProfile>(dataPath(usersCollection))
  // The server's own rights find the profile; a name without an account makes the test fail here.
  const { id: uid, email } = profiles.find((profile) => profile.email === `${name}@kelvo.example`)!
  // From here on the person's own session reads, so the access rules apply.
  const documents = await server.documentsOf({ uid, email, token: await server.accounts.openSession(uid) })
  const leads = await documents.list<LeadIndexRecord>([leadIndexCollection], [not(where('isSystemHidden', '==', true))])
  // What somebody bought or was lent comes on top of the office's own clients, as do the samples of new agents.
  return leads.filter((lead) => !lead.purchasedAt && lead.supporterEmail !== email && !isSampleLead(lead))
}

test('those who run the office see all its clients, each with a number of his own', async () => {
  for (const name of ['owner', 'manager', 'admin', 'director']) {
    // The filter matters for the director, who sees other offices too.
    const inOffice = (await leadsSeenBy(name)).filter(({ orgId }) => orgId === demoOrgId)
    // Forty were brought along by an agent, and twelve wait for a new one.
    expect(inOffice).toHaveLength(352)
  }
  const leads = await leadsSeenBy('manager')
  // 300 invented clients, 40 brought along and 12 waiting make 352. A phone shared by two of them
  // would make the set smaller.
  expect(new Set(leads.map((lead) => callerPhoneKey(lead.phone))).size).toBe(352)
})

test('the first adviser has the largest share, and the assistant sees the clients of the two whom she serves', async () => {
  const [first, second, served] = await Promise.all(['agent', 'agent2', 'assistant'].map(leadsSeenBy))
  expect(first.length).toBeGreaterThan(second.length)
  // Holds only if no client is visible to both advisers, since he would count twice in the sum but
  // once in the assistant's list.
  expect(served).toHaveLength(first.length + second.length)
})

test('the director sees two more offices; who has not bought is short where the office protects him', async () => {
  const others = (await leadsSeenBy('director')).filter(({ orgId }) => orgId !== demoOrgId)
  expect(new Set(others.map(({ orgId }) => orgId)).size).toBe(2)
  const open = others.filter(({ status }) => status !== 'Polisa sprzedana')
  const withPhone = open.filter(({ phone }) => phone)
  // Comparing with a set of one office also proves that `withPhone` isn't empty.
  expect(new Set(withPhone.map(({ orgId }) => orgId))).toEqual(new Set(['biuro-polna']))
  // Some open clients must lack a phone, or the protection would go untested.
  expect(open.length).toBeGreaterThan(withPhone.length)
})

test("the first adviser's sales show every state of a needs analysis", async () => {
  const orgData = await server.documents.find<Organization>(organizationPath(demoOrgId))
  const settings = ustawieniaApkUzytkownika({ orgId: demoOrgId, orgData })
  const states = (await leadsSeenBy('agent')).map((lead) => ustalStanApk({ ...lead, history: [] }, settings))
  // `String` turns the state `null` into text so that it sorts among the others. The comparison is
  // exact: a state that is absent or unexpected fails it.
  expect([...new Set(states)].map(String).sort()).toEqual([
    'brak',
    'druk_tu',
    'jest',
    'nieaktualna',
    'niewyslana',
    'null',
    'po_sprzedazy',
    'spisana_po',
  ])
})
