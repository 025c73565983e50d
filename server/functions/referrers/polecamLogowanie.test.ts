import { afterAll, beforeAll, expect, test } from 'vitest'
import { referrersCollection } from '@/core/database/paths'
import { startTestServer, type TestServer } from '../../testing/startTestServer'

let server: TestServer
beforeAll(async () => {
  server = await startTestServer({ settings: { TEST_PROVIDERS: '0' } })
})
afterAll(() => server.close())

const ask = async (k: string) => {
  const { status, answer } = await server.call(null, '/api/polecam/logowanie', { krok: 'wyslij', k })
  return [status, answer.message]
}

test('without a gateway nobody waits for a code, and a known link answers like an unknown one', async () => {
  const kod = 'abcdefghjkmn'
  const { uid } = await server.addPerson('anna')
  const referrer = { kod, telefon: '+48601234567', agentUid: uid, orgId: 'biuro', status: 'aktywny' }
  await server.documents.set([referrersCollection, 'jan'], referrer)
  const answers = [await ask(kod), await ask('zzzzzzzzzzzz')]
  expect(answers[0]).toEqual([501, expect.stringContaining('nie jest skonfigurowana')])
  expect(answers[1]).toEqual(answers[0])
  // His code lies in the outbox, so the link was the right one.
  expect(await server.outbox()).toHaveLength(1)
  // Nor does anybody wait for the next one.
  expect([await ask(kod), await server.outbox()]).toEqual([answers[0], expect.objectContaining({ length: 1 })])
})
