import { afterAll, beforeAll, expect, test } from 'vitest'
import { msPerDay } from '@/core/time/days'
import { ServerTime } from '@/core/database/documents'
import { leadLoanDocId, leadLoansCollection, leadPath } from '@/core/database/paths'
import type { LeadFields } from '@/core/records/lead'
import { startTestServer, type TestPerson, type TestServer } from '../testing/startTestServer'
import loanExpiry from './loanExpiry'

let server: TestServer
let helper: TestPerson

beforeAll(async () => {
  server = await startTestServer()
  helper = await server.addPerson('helper', { name: 'Piotr Nowak' })
  await server.addPerson('other')
})
afterAll(() => server.close())

async function lend(leadId: string, daysLeft: number, supporterEmail = helper.email) {
  const path = [leadLoansCollection, leadLoanDocId(leadId, helper.uid)]
  const expiresAt = new ServerTime(Date.now() + daysLeft * msPerDay)
  await server.documents.set(leadPath(leadId), { orgId: 'biuro', isSupportActive: true, supporterEmail })
  await server.documents.set(path, {
    leadId,
    helperUid: helper.uid,
    helperEmail: helper.email,
    status: 'active',
    expiresAt,
  })
  await loanExpiry.run?.({ ...server, now: new Date() })
  return path
}

const lead = (id: string) => server.documents.find<LeadFields>(leadPath(id))

test.each([
  ['running', 1, undefined, { status: 'active' }, true],
  ['over', -1, undefined, { status: 'expired', noteRequired: true }, false],
  ['lent on', -1, 'other@kelvo.example', { status: 'expired', noteRequired: false }, true],
])('a loan that is %s', async (leadId, daysLeft, supporter, loan, isStillLent) => {
  expect(await server.documents.find(await lend(leadId, daysLeft, supporter))).toMatchObject(loan)
  expect((await lead(leadId))?.isSupportActive).toBe(isStillLent)
})

test('whoever gets the client who was lent to him for good owes no closing note', async () => {
  const path = await lend('kept', 1)
  await server.documents.update(leadPath('kept'), { agentEmail: helper.email, agentUid: helper.uid })
  expect(await lead('kept')).toMatchObject({ isSupportActive: false, supporterEmail: '' })
  await loanExpiry.run?.({ ...server, now: new Date(Date.now() + 2 * msPerDay) })
  expect(await server.documents.find(path)).toMatchObject({ status: 'expired', noteRequired: false })
})

test('the closing note reaches the history once', async () => {
  const path = await lend('noted', -1)
  const asHelper = await server.documentsOf(helper)
  await asHelper.update(path, { helperNote: 'Oferta wysłana' })
  await expect(asHelper.update(path, { helperNote: 'Dopisek' })).rejects.toThrow()
  expect((await lead('noted'))?.history?.slice(1)).toMatchObject([
    { user: helper.email, content: 'WSPARCIE ZAKOŃCZONE przez Piotr Nowak. Podsumowanie: Oferta wysłana' },
  ])
})

test('a loan that cannot be read does not keep the others open', async () => {
  const garbled = await lend('a garbled one', 1)
  await server.documents.update(garbled, { helperEmail: { toString: 0 }, expiresAt: new ServerTime(0) })
  await expect(lend('behind it', -1)).rejects.toThrow(TypeError)
  expect((await lead('behind it'))?.isSupportActive).toBe(false)
  await server.documents.delete(garbled)
})
