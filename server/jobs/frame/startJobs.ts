import { setTimeout as sleep } from 'node:timers/promises'
import { daysBetweenIso, minutaMs, msPerDay } from '@/core/time/days'
import { allOf, limitTo, not, orderBy, type Stored, where } from '@/core/database/documents'
import { warsawToday } from '@/core/time/today'
import { errorMessage } from '@/core/texts/userError'
import { askedBy } from '../../apart/runApart'
import { NotConfigured, ProviderFailure } from '../../providers/contract'
import type { Services } from '../../services'
import { jobQueueCollection, type QueuedWork } from './enqueue'
import { forEachMatching } from './forEachMatching'
import { clockErrorMs, type Job, sendsMessages } from './job'
import { latestSlot } from './schedule'

export interface Jobs {
  /** Does the queued work that is due. */
  workQueue(now?: Date): Promise<void>
  /** Runs the timed jobs that are due. */
  runTimed(now?: Date): Promise<void>
  stop(): Promise<void>
}

export const jobRunsCollection = 'job_runs'
const lookEveryMs = 10_000
const sideBySide = 8
/** While so much of one slow job runs, no more of it begins: a whole library of long documents would fill the memory. */
const mostOfSlowJob = 4
const maxAttempts = 10
const claimMs = 10 * minutaMs
const mostTimesKilled = 2
const longestOutageMs = 3 * msPerDay

const pauseAfter = (attempts: number, longest = 60) => Math.min(2 ** attempts * 5_000, longest * minutaMs)

/** Whose it is and what it is about. A payload may also hold texts and addresses, which no log may. */
function idsIn(work?: QueuedWork): object {
  const ids = Object.entries(work?.payload ?? {}).filter(([name]) => /id$/i.test(name))
  return { uid: work?.account || undefined, ...Object.fromEntries(ids) }
}

interface ClaimedWork extends Stored<QueuedWork> {
  dueSince: number
}

/** The latest of a timed job. */
interface TimedRun {
  slot: string
  /** Only until it is done: whatever still bears it later was broken off. */
  begunAt?: number
  timesKilled?: number
  /** The slot that was done before. */
  lastDone?: string
}

/** With `byHand`, nothing runs unless it is called: for tests that choose the moment. */
export function startJobs(services: Services, jobs: Record<string, Job>, { byHand = false } = {}): Jobs {
  const { documents, log } = services
  const report = (job: string, error: unknown, work?: QueuedWork) =>
    log.error({ job, ...idsIn(work), fault: error instanceof Error ? error.stack : 'unknown' }, 'job failed')
  let isStopped = false
  /** With the job's name. */
  const slowWork = new Map<Promise<void>, string>()
  const running = new Set<string>()

  async function workQueue(now?: Date): Promise<void> {
    while (!isStopped) {
      const moment = now ?? new Date()
      const due = await dueWork(moment.getTime())
      const suspect = due.find(({ isRunning }) => isRunning)
      if (due.length === 0 && byHand && slowWork.size > 0) await Promise.all(slowWork.keys())
      else if (due.length === 0) return
      else if (suspect) await takeSuspect(suspect.id, moment)
      else await Promise.all(due.map(({ id }) => takeWork(id, moment)))
    }
  }

  let lastTurn: string | undefined

  /** What has waited longest, and beside a long queue the work of one account after the other. */
  async function dueWork(now: number): Promise<Stored<QueuedWork>[]> {
    const begun = [...slowWork.values()]
    const full = [...new Set(begun)].filter((job) => begun.filter((one) => one === job).length >= mostOfSlowJob)
    const isDue = allOf(where('runAt', '<=', now), ...full.map((job) => not(where('job', '==', job))))
    const due = await documents.list<QueuedWork>([jobQueueCollection], [isDue, orderBy('runAt'), limitTo(sideBySide)])
    for (let turn = 0; due.length >= sideBySide && turn < sideBySide; turn++) {
      const isNext = lastTurn === undefined || where('account', '>', lastTurn)
      const [next] = await documents.list<QueuedWork>(
        [jobQueueCollection],
        [isDue, isNext, orderBy('account'), limitTo(1)],
      )
      lastTurn = next?.account
      if (!next) break
      if (!due.some(({ id }) => id === next.id)) due.push(next)
    }
    return due
  }

  /** The process was killed during this work, which may have been the cause. Alone, it draws no other into it again. */
  async function takeSuspect(id: string, now: Date): Promise<void> {
    if (slowWork.size > 0) return postpone(id, now.getTime())
    await takeWork(id, now)
    await Promise.race([Promise.all(slowWork.keys()), sleep(minutaMs, undefined, { ref: false })])
  }

  function postpone(id: string, now: number): Promise<void> {
    return documents.transaction(async (tx) => {
      const work = await tx.find<QueuedWork>([jobQueueCollection, id])
      if (work && work.runAt <= now) tx.update([jobQueueCollection, id], { runAt: now + minutaMs })
    })
  }

  async function takeWork(id: string, now: Date): Promise<void> {
    const work = await claimWork(id, now.getTime())
    if (!work) return
    const done = doWork(work, now)
    // A newer server may have queued work that this one does not know.
    if (!jobs[work.job]?.isSlow) return done
    const holding = setInterval(() => void holdWork(id), claimMs / 2)
    const noted = done
      .catch((error: unknown) => report(work.job, error))
      .finally(() => {
        clearInterval(holding)
        slowWork.delete(noted)
      })
    slowWork.set(noted, work.job)
  }

  /** Else what takes longer than a claim would be begun a second time. */
  function holdWork(id: string): Promise<void> {
    return documents.update([jobQueueCollection, id], { runAt: Date.now() + claimMs }).catch(() => {})
  }

  function claimWork(id: string, now: number): Promise<ClaimedWork | null> {
    return documents.transaction(async (tx) => {
      const work = await tx.find<QueuedWork>([jobQueueCollection, id])
      if (!work || work.runAt > now) return null
      const claim = {
        runAt: now + claimMs,
        attempts: work.attempts + 1,
        isRunning: true,
        timesKilled: (work.timesKilled ?? 0) + (work.isRunning ? 1 : 0),
      }
      tx.update([jobQueueCollection, id], claim)
      return { ...work, ...claim, dueSince: work.runAt }
    })
  }

  async function doWork(work: ClaimedWork, now: Date): Promise<void> {
    const { id, payload, account, attempts, dueSince, failingSince, timesKilled = 0 } = work
    const putOff = (changes: Partial<QueuedWork>) =>
      documents.update([jobQueueCollection, id], { ...changes, isRunning: false })
    running.add(id)
    try {
      // `runAt` is set by this clock, whatever moment the queue is worked for.
      if (sendsMessages(jobs[work.job]) && Date.now() - dueSince > longestOutageMs) {
        await giveUp(work, now, 'its turn came days ago')
      } else if (timesKilled < mostTimesKilled) {
        const goOnAt = await askedBy({ account }, async () =>
          jobs[work.job].work?.({ ...services, now, payload, account, failingSince }),
        )
        if (goOnAt) return putOff({ runAt: goOnAt, attempts: attempts - 1 })
      } else await giveUp(work, now, 'the process was killed during it')
    } catch (error) {
      const again = nextTry(work, error, now.getTime())
      if (again) return putOff(again)
      await giveUp(work, now, errorMessage(error))
    } finally {
      running.delete(id)
    }
    await documents.delete([jobQueueCollection, id])
  }

  function nextTry(work: QueuedWork, error: unknown, now: number): Partial<QueuedWork> | null {
    const { job, attempts, failingSince = now } = work
    if (jobs[job]?.isMessage && (error instanceof ProviderFailure || error instanceof NotConfigured)) {
      if (!('isBusy' in error && error.isBusy) || now - failingSince > longestOutageMs) return null
      if (work.failingSince === undefined) log.warn({ job, ...idsIn(work), fault: error.message }, 'message waits')
      return { runAt: now + pauseAfter(attempts, 15), failingSince }
    }
    report(job, error, work)
    return attempts < maxAttempts ? { runAt: now + pauseAfter(attempts) } : null
  }

  async function giveUp(work: QueuedWork, now: Date, fault: string): Promise<void> {
    const { job, payload, account, attempts, failingSince } = work
    log.error({ job, ...idsIn(work), attempts, fault }, 'work given up')
    await jobs[job]
      ?.giveUp?.({ ...services, now, payload, account, failingSince })
      .catch((error) => report(job, error, work))
  }

  /** What was due by a clock that was ahead, and was not done before it was put back, would wait until that time. */
  async function bringForward(now: number, wrongTime: number): Promise<void> {
    const isLater = allOf(where('runAt', '>', now), where('runAt', '<=', wrongTime + 60 * minutaMs))
    await forEachMatching<QueuedWork>(documents, [jobQueueCollection], isLater, async ({ id, runAt, attempts }) => {
      // A failed one was to be tried again within the hour.
      if (runAt <= wrongTime + minutaMs || attempts > 0)
        await documents.update([jobQueueCollection, id], { runAt: now })
    })
  }

  /** What is done, or was given up. */
  const slotsSeen = new Map<string, string>()

  async function runIfDue(name: string, job: Job, now: Date): Promise<void> {
    const slot = latestSlot(job, now)
    if (!slot || slotsSeen.get(name) === slot) return
    const due = await claimRun(name, job, slot, now)
    if (due === 'running') return
    if (due !== 'over') {
      if (due.wasClockAhead) {
        await bringForward(now.getTime(), Date.parse(due.lastSlot)).catch((error) => report('queue', error))
      }
      const run = askedBy({}, async () => job.run?.({ ...services, now, ...due }))
      const writeLast = await run.catch((error) => report(name, error))
      const isOurs = await documents.transaction(async (tx) => {
        const stored = await tx.find<TimedRun>([jobRunsCollection, name])
        // Another server may have taken it over, if this one stood still.
        if (stored?.begunAt !== now.getTime()) return false
        writeLast?.(tx)
        tx.set([jobRunsCollection, name], { slot })
        return true
      })
      if (!isOurs) return
    }
    slotsSeen.set(name, slot)
  }

  function claimRun(name: string, job: Job, slot: string, now: Date) {
    const latestPossible = latestSlot(job, new Date(now.getTime() + clockErrorMs))!
    const begunAt = now.getTime()
    return documents.transaction(async (tx) => {
      const found = await tx.find<TimedRun>([jobRunsCollection, name])
      const wasClockAhead = !!found && found.slot > latestPossible
      if (wasClockAhead) log.warn({ job: name, lastRun: found.slot }, 'the clock was ahead when this job last ran')
      const last = wasClockAhead ? null : found
      const isOfThisSlot = !!last && last.slot >= slot
      if (isOfThisSlot && last.begunAt === undefined) return 'over'
      if (isOfThisSlot && Math.abs(begunAt - last.begunAt!) < claimMs) return 'running'
      const timesKilled = isOfThisSlot ? (last.timesKilled ?? 0) + 1 : 0
      if (timesKilled >= mostTimesKilled) {
        log.error({ job: name, slot, fault: 'the process was killed during it' }, 'job given up')
        return 'over'
      }
      const lastDone = (last?.begunAt === undefined ? last?.slot : last.lastDone) ?? ''
      tx.set([jobRunsCollection, name], { slot, begunAt, timesKilled, lastDone })
      const daysMissed = Math.max(0, (daysBetweenIso(warsawToday(now), lastDone) ?? 1) - 1)
      return { daysMissed, wasClockAhead, lastSlot: found?.slot ?? '' }
    })
  }

  async function runTimed(now = new Date()): Promise<void> {
    const runs = Object.entries(jobs).map(([name, job]) =>
      runIfDue(name, job, now).catch((error) => report(name, error)),
    )
    await Promise.all(runs)
  }

  const queue = oneAtATime(() => workQueue().catch((error) => report('queue', error)))
  const clock = oneAtATime(runTimed)
  const look = () => [queue, clock].forEach((runner) => runner.wake())
  const timer = byHand ? undefined : setInterval(look, lookEveryMs)
  const stopWatching = byHand ? undefined : services.store.watch([jobQueueCollection], queue.wake)

  return {
    workQueue,
    runTimed,
    async stop() {
      isStopped = true
      clearInterval(timer)
      stopWatching?.()
      // Whoever ends the process now does not do so because of this work.
      const isRunning = false
      const release = (id: string) => documents.update([jobQueueCollection, id], { isRunning }).catch(() => {})
      await Promise.all([...running].map(release))
      await Promise.all([queue.idle(), clock.idle(), ...slowWork.keys()])
    },
  }
}

/** However often it is woken during a run, one more run follows. */
function oneAtATime(run: () => Promise<void>) {
  let last = Promise.resolve()
  let isWaiting = false
  return {
    wake() {
      if (isWaiting) return
      isWaiting = true
      last = last.then(() => {
        isWaiting = false
        return run()
      })
    },
    idle: () => last,
  }
}
