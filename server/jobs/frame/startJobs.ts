import { setTimeout as sleep } from 'node:timers/promises'
import { minutaMs, msPerDay } from '@/core/time/days'
import { allOf, limitTo, not, orderBy, type Stored, where } from '@/core/database/documents'
import { errorMessage } from '@/core/texts/userError'
import { askedBy } from '../../apart/runApart'
import { NotConfigured, ProviderFailure } from '../../providers/contract'
import type { Services } from '../../services'
import { jobClock } from './clock'
import { jobQueueCollection, type QueuedWork } from './enqueue'
import { claimMs, type Job, mostTimesKilled, sendsMessages } from './job'

export interface Jobs {
  /** Does the queued work that is due. */
  workQueue(now?: Date): Promise<void>
  /** Runs the timed jobs that are due. */
  runTimed(now?: Date): Promise<void>
  stop(): Promise<void>
}

const lookEveryMs = 10_000
const sideBySide = 8
/** While so much of one slow job runs, no more of it begins: a whole library of long documents would fill the memory. */
const mostOfSlowJob = 4
const maxAttempts = 10
const longestOutageMs = 3 * msPerDay
/** More than an hour: many hosts count what they refuse too, and all of a mailing's last tries must lie behind it. */
const overLimitMs = 70 * minutaMs

const pauseAfter = (attempts: number, longest = 60) => Math.min(2 ** attempts * 5_000, longest * minutaMs)

/** Whose it is and what it is about. A payload may also hold texts and addresses, which no log may. */
function idsIn(work?: QueuedWork): object {
  const ids = Object.entries(work?.payload ?? {}).filter(([name]) => /id$/i.test(name))
  return { uid: work?.account || undefined, ...Object.fromEntries(ids) }
}

interface ClaimedWork extends Stored<QueuedWork> {
  dueSince: number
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
      return { runAt: now + (error.isOverLimit ? overLimitMs : pauseAfter(attempts, 15)), failingSince }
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

  const runTimed = jobClock(services, jobs, report)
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
