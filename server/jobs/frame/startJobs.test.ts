import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { ProviderFailure } from '../../providers/contract'
import { startTestServer, type TestServer } from '../../testing/startTestServer'
import { enqueue, jobQueueCollection, type QueuedWork } from './enqueue'
import type { Job } from './job'
import { latestSlot } from './schedule'
import { startJobs } from './startJobs'

let server: TestServer
beforeAll(async () => void (server = await startTestServer({ settings: { LOG_LEVEL: 'silent' } })))
afterAll(() => server.close())

const twoServers = (jobs: Record<string, Job>) => [1, 2].map(() => startJobs(server, jobs, { byHand: true }))
const inMinutes = (minutes: number) => new Date(Date.now() + minutes * 60_000)

test.each([
  ['2026-07-01T04:59:00Z', '2026-06-30 18:00'],
  ['2026-07-01T05:00:00Z', '2026-07-01 07:00'],
  ['2026-12-01T05:30:00Z', '2026-11-30 18:00'],
  ['2026-12-01T23:30:00Z', '2026-12-01 18:00'],
])('at %s the last Warsaw run was due at %s', (now, slot) => {
  expect(latestSlot({ at: ['18:00', '07:00'] }, new Date(now))).toBe(slot)
})

test('one of two servers makes up missed runs, once', async () => {
  const run = vi.fn<NonNullable<Job['run']>>(async () => {})
  const servers = twoServers({ morning: { at: ['06:00'], run } })
  for (const now of ['2026-03-02T09:00Z', '2026-03-02T15:00Z', '2026-03-09T09:00Z']) {
    await Promise.all(servers.map((jobs) => jobs.runTimed(new Date(now))))
  }
  expect(run.mock.calls.map(([{ daysMissed }]) => daysMissed)).toEqual([0, 6])
})

test('a job during which the server was killed is run once more, and what it owed stays owed', async () => {
  const missed: (number | undefined)[] = []
  let isDeadly = false
  /** Each time on another server. */
  const runAt = (now: string) =>
    new Promise<void>((resolve) => {
      async function run({ daysMissed }: { daysMissed?: number }) {
        missed.push(daysMissed)
        if (!isDeadly) return
        resolve()
        await new Promise(() => {})
      }
      const [jobs] = twoServers({ orders: { at: ['06:00'], run } })
      void jobs.runTimed(new Date(now)).then(resolve)
    })

  await runAt('2026-03-02T09:00Z')
  isDeadly = true
  for (const time of ['09:00', '09:05', '09:11', '09:22', '09:33']) await runAt(`2026-03-05T${time}Z`)
  expect(missed).toEqual([0, 2, 2])
  isDeadly = false
  for (const time of ['09:00', '09:11']) await runAt(`2026-03-06T${time}Z`)
  expect(missed).toEqual([0, 2, 2, 3])
})

test('queued work is done once, and again after a pause when it failed', async () => {
  const work = vi.fn().mockRejectedValueOnce(new Error('not now'))
  const servers = twoServers({ greet: { work } })
  const workAt = (now: Date) => Promise.all(servers.map((jobs) => jobs.workQueue(now)))
  await server.documents.batch((batch) => enqueue(batch, 'greet', { name: 'Ala' }))

  await workAt(inMinutes(0))
  expect(work).toHaveBeenCalledTimes(1)
  await workAt(inMinutes(1))
  await workAt(inMinutes(600))
  expect(work.mock.calls.map(([context]) => context.payload)).toEqual([{ name: 'Ala' }, { name: 'Ala' }])
})

test('a message waits for its service for days, through pauses of its own, and then is given up', async () => {
  const giveUp = vi.fn<NonNullable<Job['giveUp']>>(async () => {})
  const work = vi.fn<NonNullable<Job['work']>>().mockRejectedValue(new ProviderFailure('down', true))
  work.mockImplementationOnce(async ({ now }) => now.getTime() + 60 * 60_000)
  const [jobs] = twoServers({ write: { work, giveUp, isMessage: true } })
  await server.documents.batch((batch) => enqueue(batch, 'write', {}))
  await jobs.workQueue(inMinutes(0))
  await jobs.workQueue(inMinutes(59))
  expect(work).toHaveBeenCalledTimes(1)
  for (let tries = 1; tries < 80; tries++) await jobs.workQueue(inMinutes(60 + 50 * tries))
  expect([work.mock.calls.length, giveUp.mock.calls.length]).toEqual([80, 0])
  await jobs.workQueue(inMinutes(5 * 24 * 60))
  expect(giveUp).toHaveBeenCalledTimes(1)
  expect(await server.documents.list([jobQueueCollection])).toEqual([])
})

test('a message whose turn came more than three days ago is given up, and other work is done', async () => {
  const [work, tell, giveUp] = [vi.fn(async () => {}), vi.fn(async () => {}), vi.fn(async () => {})]
  const [jobs] = twoServers({ index: { work }, tell: { work: tell, giveUp, tellsPeople: true } })
  await server.documents.batch((batch) => {
    for (const job of ['index', 'tell']) enqueue(batch, job, {}, Date.now() - 73 * 60 * 60_000)
    enqueue(batch, 'tell', {}, Date.now() - 71 * 60 * 60_000)
  })
  await jobs.workQueue(inMinutes(0))
  expect([work, tell, giveUp].map(({ mock }) => mock.calls.length)).toEqual([1, 1, 1])
})

test('a clock that was ahead once does not silence the timed jobs', async () => {
  const run = vi.fn<NonNullable<Job['run']>>(async () => {})
  const runAt = async (...times: string[]) => {
    const [jobs] = twoServers({ remind: { every: { minutes: 1 }, run } })
    for (const time of times) await jobs.runTimed(new Date(time))
  }
  await runAt('2026-03-04T09:00Z')
  await runAt('2026-03-02T09:00Z', '2026-03-02T09:01Z')
  expect(run).toHaveBeenCalledTimes(3)
  // Another server's clock may be a little behind.
  await runAt('2026-03-02T09:00Z')
  expect(run).toHaveBeenCalledTimes(3)
})

test('what was queued by a clock that was ahead does not wait for that time, and what was planned does', async () => {
  const work = vi.fn<NonNullable<Job['work']>>(async () => {})
  const [jobs] = twoServers({ tick: { every: { minutes: 1 }, run: async () => {} }, greet: { work } })
  await jobs.runTimed(inMinutes(300))
  await server.documents.batch((batch) => {
    enqueue(batch, 'greet', { name: 'Ala' }, inMinutes(300).getTime())
    enqueue(batch, 'greet', { name: 'Ola' }, inMinutes(320).getTime())
  })
  await jobs.runTimed(inMinutes(0))
  await jobs.workQueue(inMinutes(1))
  expect(work.mock.calls.map(([{ payload }]) => payload)).toEqual([{ name: 'Ala' }])
  await jobs.workQueue(inMinutes(321))
  expect(work).toHaveBeenCalledTimes(2)
})

test('work that takes longer than its claim is not begun by the other server too', async () => {
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] })
  let finish = () => {}
  const work = vi.fn(() => new Promise<void>((resolve) => (finish = resolve)))
  const [one, other] = twoServers({ read: { work, isSlow: true } })
  await server.documents.batch((batch) => enqueue(batch, 'read', {}, inMinutes(-60).getTime()))
  const claimedUntil = async () => (await server.documents.list<QueuedWork>([jobQueueCollection]))[0].runAt

  const working = one.workQueue(inMinutes(-9))
  await expect.poll(() => work.mock.calls.length).toBe(1)
  vi.advanceTimersByTime(5 * 60_000)
  await expect.poll(claimedUntil).toBeGreaterThan(inMinutes(5).getTime())
  await other.workQueue(inMinutes(5))
  finish()
  await working
  vi.useRealTimers()
  expect(work).toHaveBeenCalledTimes(1)
  expect(await server.documents.list([jobQueueCollection])).toEqual([])
})

test('work that kills the process is given up the second time, and its neighbours are done', async () => {
  const inTurn: string[] = []
  const isDeadly = (payload: unknown) => (payload as { name: string }).name === 'bomb'
  const giveUp = vi.fn<NonNullable<Job['giveUp']>>(async () => {})
  /** A server that stands still as soon as it meets the bomb, and is killed. */
  function deadlyServer() {
    let isDead = false
    const [jobs] = twoServers({
      read: {
        giveUp,
        async work({ payload }) {
          inTurn.push((payload as { name: string }).name)
          isDead ||= isDeadly(payload)
          if (isDead) await new Promise(() => {})
        },
      },
    })
    return jobs
  }
  await server.documents.batch((batch) => {
    for (const name of ['bomb', 'letter', 'reminder']) enqueue(batch, 'read', { name })
  })

  for (const minutes of [0, 11, 22, 33]) {
    const life = deadlyServer().workQueue(inMinutes(minutes))
    await Promise.race([life, new Promise((resolve) => setTimeout(resolve, 1000))])
  }
  expect(await server.documents.list([jobQueueCollection])).toEqual([])
  expect(giveUp.mock.calls.map(([{ payload }]) => payload)).toEqual([{ name: 'bomb' }])
})

test('a whole library of long documents is not read at once, and holds up nothing else', async () => {
  let reading = 0
  let most = 0
  const read = vi.fn(async () => {
    most = Math.max(most, ++reading)
    await new Promise((resolve) => setTimeout(resolve, 50))
    reading--
  })
  const readBefore: number[] = []
  const write = async () => void readBefore.push(read.mock.calls.length - reading)
  await server.documents.batch((batch) => {
    for (let n = 0; n < 60; n++) enqueue(batch, 'read', {}, inMinutes(-5).getTime())
    enqueue(batch, 'write', {}, inMinutes(-1).getTime())
  })
  await startJobs(server, { read: { work: read, isSlow: true }, write: { work: write } }, { byHand: true }).workQueue()
  expect(read).toHaveBeenCalledTimes(60)
  expect(most).toBeLessThan(16)
  expect(readBefore[0]).toBeLessThan(16)
})

test("one account's thousand letters do not hold up another's", async () => {
  const order: string[] = []
  const work: Job['work'] = async ({ account }) => void order.push(account ?? '')
  await server.documents.batch((batch) => {
    for (let n = 0; n < 60; n++) enqueue(batch, 'write', {}, inMinutes(-5).getTime(), 'many')
    for (const account of ['one', 'another']) enqueue(batch, 'write', {}, inMinutes(-1).getTime(), account)
  })
  await startJobs(server, { write: { work } }, { byHand: true }).workQueue()
  expect(order).toHaveLength(62)
  expect(Math.max(order.indexOf('one'), order.indexOf('another'))).toBeLessThan(24)
})

test('a write wakes the queue', async () => {
  const work = vi.fn()
  const jobs = startJobs(server, { prompt: { work } })
  await server.documents.batch((batch) => enqueue(batch, 'prompt', {}))
  await expect.poll(() => work.mock.calls.length, { timeout: 8000 }).toBe(1)
  await jobs.stop()
})
