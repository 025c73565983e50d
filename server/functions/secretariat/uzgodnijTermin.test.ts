import { afterAll, beforeAll, expect, test } from 'vitest'
import { officePollsCollection, userPath } from '@/core/database/paths'
import type { MeetingPoll } from '@/core/records/office'
import { isoDateInDays } from '@/core/time/today'
import { startTestServer, type TestServer } from '../../testing/startTestServer'

let server: TestServer
beforeAll(async () => {
  server = await startTestServer()
})
afterAll(() => server.close())

test('nobody is asked to vote where nobody reads it: its owner is switched off and has no assistant', async () => {
  const { documents } = server
  const owner = await server.addPerson('owner')
  const assistant = await server.addPerson('assistant')
  const token = 'a'.repeat(32)
  const path = [officePollsCollection, 'audit']
  await documents.set(path, {
    ...{
      orgId: 'biuro',
      ownerUid: owner.uid,
      ownerEmail: owner.email,
      status: 'open',
      title: 'Audyt',
      durationMin: 30,
    },
    ...{ options: [{ id: 't1', date: isoDateInDays(3), time: '10:00' }], participants: [{ token, name: 'Adam' }] },
  })
  async function vote(answer: string) {
    const link = `${server.url}/fn/uzgodnijTermin?p=audit&u=${token}`
    const { status } = await fetch(link, { method: 'POST', body: `t1=${answer}` })
    const poll = await documents.find<MeetingPoll>(path)
    return [(await fetch(link)).status, status, poll?.participants[0].votes?.t1]
  }
  expect(await vote('yes')).toEqual([200, 200, 'yes'])
  await documents.update(userPath(owner.uid), { isBlocked: true })
  expect(await vote('no')).toEqual([404, 404, 'yes'])
  const given = { bossUid: owner.uid, assistantUid: assistant.uid, assistantEmail: assistant.email, status: 'active' }
  await documents.set(['delegations', 'given'], { ...given, scope: { calendar: true } })
  expect(await vote('no')).toEqual([200, 200, 'no'])
})
