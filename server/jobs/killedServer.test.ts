// A server is killed during the day's jobs, and another one finishes them.
import { afterAll, beforeAll, expect, test } from 'vitest'
import type { OfficeTask } from '@/core/records/secretariat'
import { addDaysIso } from '@/core/time/days'
import { warsawMoment } from '@/core/time/warsawMoment'
import type { Documents } from '../database/contract'
import { startTestServer, type TestPerson, type TestServer } from '../testing/startTestServer'
import { allJobs } from './frame/allJobs'
import { startJobs } from './frame/startJobs'

let server: TestServer
let boss: TestPerson, assistant: TestPerson
const rung: string[] = []

beforeAll(async () => {
  async function send([to]: string[], { type }: { type: string }) {
    rung.push(`${to} ${type}`)
    return []
  }
  server = await startTestServer({ providers: { push: { send } } })
  boss = await server.addPerson('boss', { fcmToken: 'boss' })
  assistant = await server.addPerson('assistant', { fcmToken: 'assistant' })
  await server.documents.set(['delegations', `${boss.uid}_${assistant.uid}`], {
    ...{ bossUid: boss.uid, bossEmail: boss.email, status: 'active', scope: { calendar: true, clients: true } },
    ...{ assistantUid: assistant.uid, assistantEmail: assistant.email },
  })
  for (const title of ['Raport', 'Poczta']) {
    const rhythm = { active: true, pattern: 'weekly', weekday: 1, leadDays: 0, lastRunDate: null }
    const order = { bossUid: boss.uid, bossEmail: boss.email, assistantUid: null, priority: 'low', title }
    await server.documents.set(['office_recurring', title], { ...order, ...rhythm })
  }
})
afterAll(() => server.close())

const { recurringTasks, requestMorning, requestSummary, deadlineReminders } = allJobs
const ofTheDay = { recurringTasks, requestMorning, requestSummary, deadlineReminders }

/** Does the day's jobs until it has written so often. Then it stands still. */
function killedAfter(writes: number, now: Date): Promise<void> {
  let left = writes
  return new Promise((die) => {
    const transaction: Documents['transaction'] = (run) => {
      if (left-- > 0) return server.documents.transaction(run)
      die()
      return new Promise(() => {})
    }
    const documents = { ...server.documents, transaction }
    void startJobs({ ...server, documents }, ofTheDay, { byHand: true })
      .runTimed(now)
      .then(die)
  })
}

// Four jobs begin with a write each and end with one. Between them they have two orders, a request and a deadline.
test.each([4, 5, 6, 7, 8, 9, 10, 11, 12])(
  'killed after %i writes, a server has left nothing out, and nobody hears anything twice',
  async (writes) => {
    const { documents, jobs } = server
    const monday = addDaysIso('2031-09-01', 7 * writes)
    const on = (day: number, time: string) => new Date(warsawMoment(Date.parse(`${addDaysIso(monday, day)}T${time}Z`)))
    await jobs.runTimed(on(-1, '18:30'))
    const asked = { bossUid: boss.uid, bossEmail: boss.email, assistantUid: assistant.uid, question: 'Można?' }
    const atNight = { urgency: 'normal', status: 'open', createdAt: on(0, '22:00').toISOString() }
    await documents.set(['secretariat_requests', 'held'], { ...asked, ...atNight })
    await jobs.workQueue(on(0, '22:00'))
    const deadline = { ownerUid: boss.uid, title: 'OC', date: addDaysIso(monday, 2), steps: [1], status: 'active' }
    await documents.set(['hard_deadlines', monday], deadline)

    // On Monday, the day of the orders, there was no server.
    await killedAfter(writes, on(1, '18:30'))
    await jobs.runTimed(on(1, '18:35'))
    await jobs.runTimed(on(1, '18:41'))
    await jobs.workQueue(on(1, '18:41'))

    const orders = await documents.list<OfficeTask>(['office_tasks'])
    expect(orders.map(({ title }) => title).toSorted()).toEqual(['Poczta', 'Raport'])
    expect(rung.splice(0).toSorted()).toEqual([
      'assistant HARD_DEADLINE',
      'boss HARD_DEADLINE',
      'boss SECRETARIAT_REQUEST',
      'boss SECRETARIAT_SUMMARY',
    ])
    for (const { id } of orders) await documents.delete(['office_tasks', id])
    await documents.delete(['secretariat_requests', 'held'])
  },
)
