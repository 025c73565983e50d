/*
 * Checks over real HTTP who may change which lead through hubUpdateLeadAsAdmin. Each row stores a
 * fresh lead, sends one change with one history entry as the named person, then compares both the
 * status and the stored lead. The server and its people are shared by all rows, so they are made
 * once before them.
 */
import { afterAll, beforeAll, expect, test } from 'vitest'
import { makeHistoryEntry } from '@/core/leads/leadHistory'
import { leadPath } from '@/core/paths'
import type { LeadFields } from '@/core/records/lead'
import { startTestServer, type TestPerson, type TestServer } from '../../testing/startTestServer'

let server: TestServer
const people: Record<string, TestPerson> = {}
const first = makeHistoryEntry('system', 'Pierwszy wpis', 'System')

beforeAll(async () => {
  server = await startTestServer()
  people.buyer = await server.addPerson('buyer')
  people.colleague = await server.addPerson('colleague')
  people.manager = await server.addPerson('manager', { role: 'Manager Zespołu' })
  people.stranger = await server.addPerson('stranger', { role: 'Manager Zespołu', orgId: 'inne' })
})
afterAll(() => server.close())

test.each([
  ['buyer', 'GIELDA_1', { name: 'Nowe' }, 200],
  ['manager', 'waiting', { deleted: true }, 200],
  ['colleague', 'GIELDA_1', { name: 'Nowe' }, 403],
  ['colleague', 'waiting', { agentEmail: 'colleague@kelvo.example' }, 403],
  ['stranger', 'waiting', { name: 'Nowe' }, 403],
  ['buyer', 'GIELDA_1', { agentEmail: 'stranger@kelvo.example' }, 403],
  ['buyer', 'GIELDA_1', { orgId: 'inne' }, 403],
  ['buyer', 'GIELDA_1', { price: 1 }, 400],
])('%s changing %s by %o gets %i', async (name, leadId, fields, status) => {
  const { buyer, [name]: caller } = people
  // The id 'waiting' stands for a lead without an owner; under the other id the lead belongs to
  // the buyer.
  const owner = leadId === 'waiting' ? {} : { agentUid: buyer.uid, agentEmail: buyer.email }
  const lead = { name: 'Stare', orgId: 'biuro', history: [first], ...owner }
  // Rows share lead ids, so each writes its own starting state and does not depend on what an
  // earlier row changed.
  await server.documents.set(leadPath(leadId), lead)
  const entry = makeHistoryEntry('system', 'Zmiana', caller.email)

  const response = await fetch(`${server.url}/fn/hubUpdateLeadAsAdmin`, {
    method: 'POST',
    headers: { 'content-type': 'application/json', 'X-Agent-Token': caller.token },
    body: JSON.stringify({ leadId, dataUpdates: { ...fields, history: [entry] } }),
  })

  expect(response.status).toBe(status)
  // A refused change must leave the lead as it was. An accepted one must append: toMatchObject
  // compares arrays by length too, so a history holding only the new entry would fail.
  const expected = status === 200 ? { ...lead, ...fields, history: [first, entry] } : lead
  expect(await server.documents.find<LeadFields>(leadPath(leadId))).toMatchObject(expected)
})
