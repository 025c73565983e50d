/*
 * Runs a restored server through the giving up of waiting messages and checks that no provider is
 * called afterwards, while senders learn what was dropped. The first test fills the queue, drops
 * it, then works the queue and the timed jobs at later moments to see whether anything still gets
 * out. The second sets the time of the last run by hand and asks how a lost session is answered.
 * Both share one server and its database, so the second first clears the runs that the first left.
 */
import { afterAll, beforeAll, expect, test } from 'vitest'
import { ServerTime, where } from '@/core/database/documents'
import { newMailQueueItem, plainMailTemplate } from '@/core/email/mailQueueItem'
import {
  candidatesCollection,
  dataPath,
  leadPath,
  mailQueueCollection,
  messagesCollection,
} from '@/core/database/paths'
import type { LeadFields } from '@/core/records/lead'
import type { ChatMessage } from '@/core/records/messages'
import { minutaMs, msPerDay } from '@/core/time/days'
import { warsawDateInDays, warsawToday } from '@/core/time/today'
import { startTestServer, type TestServer } from '../../testing/startTestServer'
import { dropWaitingMessages } from './afterRestore'
import { allJobs } from './allJobs'
import { enqueue, jobQueueCollection } from './enqueue'
import { jobRunsCollection } from './clock'

let server: TestServer
const sent: string[] = []
beforeAll(async () => {
  // Both providers record into the same list, whether they are handed a bare recipient or a
  // message object; the new length of the list serves as the id of what was sent.
  const send = async (to: string | { to: string }) => String(sent.push(typeof to === 'string' ? to : to.to))
  server = await startTestServer({
    providers: { email: { send }, sms: { send } },
    settings: { LOG_LEVEL: 'silent', SMS_PRICE: '0' },
  })
})
afterAll(() => server.close())

test('after a restore nothing that waited goes out, and whoever sent it is told', async () => {
  const { documents, jobs } = server
  const now = new Date(`${warsawDateInDays(1)}T13:00:00Z`)
  const agent = await server.addPerson('agent', { autoBirthday: true, autoMeetingReminder: true })
  const owner = { agentUid: agent.uid, agentEmail: agent.email, orgId: 'biuro', createdBy: agent.email, deleted: false }
  // Her birthday falls on the day of `now`, so a greeting could be due in the timed run below;
  // 1980 was a leap year, so even 29 February gives a real date.
  const birthdate = `1980${warsawToday(now).slice(4)}`
  const zgodaKontakt = { zgoda: true, data: '2026-01-01' }
  await documents.set(leadPath('ewa'), { ...owner, name: 'Ewa', phone: '501000101', birthdate, zgodaKontakt })
  const template = plainMailTemplate('Oferta', 'Do zobaczenia')
  const letter = {
    sender: agent,
    to: 'ewa@example.com',
    leadId: 'ewa',
    scenario: 'SECRETARIAT_QUICK',
    template,
  } as const
  await documents.set([mailQueueCollection, 'letter'], newMailQueueItem(letter))
  for (const [id, days] of Object.entries({ yesterday: -1, tomorrow: 1 })) {
    const scheduledAt = new ServerTime(now.getTime() + days * msPerDay)
    await documents.set([mailQueueCollection, id], newMailQueueItem({ ...letter, scenario: 'MARKETING', scheduledAt }))
  }
  await documents.set([candidatesCollection, 'jan'], { orgId: 'biuro', emailPotwierdzenie: { stan: 'czeka' } })
  await documents.batch((batch) => {
    enqueue(batch, 'recruitmentMail', { candidateId: 'jan' })
    enqueue(batch, 'passwordLink', { email: agent.email })
    enqueue(batch, 'geocode', { leadId: 'ewa' })
  })

  // Five are the three letters and the two messages queued by hand; geocoding sends nothing to
  // anybody and stays queued.
  expect(await dropWaitingMessages(server, allJobs, now)).toBe(5)
  const left = await documents.list<{ job: string }>([jobQueueCollection])
  expect(left.map(({ job }) => job).sort()).toEqual(['chatPush', 'chatPush', 'geocode'])
  // Two days on, the letter scheduled for one day after `now` would be due as well.
  for (const days of [0, 2]) await jobs.workQueue(new Date(now.getTime() + days * msPerDay))
  await jobs.runTimed(new Date(now.getTime() + minutaMs))
  // Works off whatever the timed run a moment ago may have queued.
  await jobs.workQueue(new Date(now.getTime() + minutaMs))

  expect(sent).toEqual([])
  for (const id of ['letter', 'yesterday'])
    expect(await documents.find([mailQueueCollection, id])).toMatchObject({ status: 'error', wasRestored: true })
  // Its time had not come at the restore, so it cannot have gone out already and lacks the mark of
  // the other two.
  const later = await documents.find([mailQueueCollection, 'tomorrow'])
  expect(later).toMatchObject({ status: 'error' })
  expect(later).not.toHaveProperty('wasRestored')
  expect(await documents.find([candidatesCollection, 'jan'])).toMatchObject({ emailPotwierdzenie: { stan: 'blad' } })
  // Most of it had gone out after the backup.
  const told = await documents.list<ChatMessage>(dataPath(messagesCollection), [
    where('recipientEmail', '==', agent.email),
  ])
  expect(told.map(({ text }) => text).sort()).toEqual([
    expect.stringMatching(/mogła już wyjść.*\n.*Oferta/),
    expect.stringContaining('kampanie nie wyjdą'),
  ])
  const { history } = (await documents.find<LeadFields>(leadPath('ewa')))!
  expect(history?.map(({ content }) => content)).toEqual([
    'PRZYWRÓCONO WCZEŚNIEJSZY STAN, MOGŁO JUŻ WYJŚĆ: E-mail „Oferta"',
  ])
})

test('a session that went with the restore is told from one that was ended before', async () => {
  // The latest slot counts as the time of the backup, and runs left by the first test would be
  // later than the one set here.
  for (const { id } of await server.documents.list([jobRunsCollection]))
    await server.documents.delete([jobRunsCollection, id])
  await server.documents.set([jobRunsCollection, 'calendarReminders'], { slot: '2026-05-17T02:00:00.000Z' })
  await dropWaitingMessages(server, allJobs, new Date('2026-05-17T12:00Z'))
  const unknown = { uid: 'ewa', email: 'ewa@kelvo.example', token: 'lost' }
  const codeFor = async (signedInAt: string) =>
    (await server.call(unknown, '/accounts/current', { signedInAt })).answer.code
  // The token is unknown each time, so the sign-in time decides: 08:00 lies between the last run
  // at 02:00 and the restore at 12:00, while the day before and 13:00 lie outside.
  expect(await codeFor('2026-05-17T08:00:00.000Z')).toBe('auth/session-undone')
  expect(await codeFor('2026-05-16T08:00:00.000Z')).toBe('auth/user-token-expired')
  expect(await codeFor('2026-05-17T13:00:00.000Z')).toBe('auth/user-token-expired')
})
