// Runs the timed jobs. Of the servers that share a database, one runs each.
import { allOf, where } from '@/core/database/documents'
import { daysBetweenIso, minutaMs } from '@/core/time/days'
import { warsawToday } from '@/core/time/today'
import { askedBy } from '../../apart/runApart'
import type { Documents } from '../../database/contract'
import type { Services } from '../../services'
import { jobQueueCollection, type QueuedWork } from './enqueue'
import { forEachMatching } from './forEachMatching'
import { claimMs, clockErrorMs, type Job, mostTimesKilled } from './job'
import { latestSlot } from './schedule'

export const jobRunsCollection = 'job_runs'

/** The latest of a timed job. */
interface TimedRun {
  slot: string
  /** Only until it is done: whatever still bears it later was broken off. */
  begunAt?: number
  timesKilled?: number
  /** The slot that was done before. */
  lastDone?: string
}

/** Gives the function that runs those that are due. */
export function jobClock(
  services: Services,
  jobs: Record<string, Job>,
  report: (job: string, error: unknown) => void,
): (now?: Date) => Promise<void> {
  const { documents, log } = services

  /** What is done, or was given up. */
  const slotsSeen = new Map<string, string>()

  async function runIfDue(name: string, job: Job, now: Date): Promise<void> {
    const slot = latestSlot(job, now)
    if (!slot || slotsSeen.get(name) === slot) return
    const due = await claimRun(name, job, slot, now)
    if (due === 'running') return
    if (due !== 'over') {
      if (due.wasClockAhead) {
        await bringForward(documents, now.getTime(), Date.parse(due.lastSlot)).catch((error) => report('queue', error))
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

  return async function runTimed(now = new Date()): Promise<void> {
    const runs = Object.entries(jobs).map(([name, job]) =>
      runIfDue(name, job, now).catch((error) => report(name, error)),
    )
    await Promise.all(runs)
  }
}

/** What was due by a clock that was ahead, and was not done before it was put back, would wait until that time. */
async function bringForward(documents: Documents, now: number, wrongTime: number): Promise<void> {
  const isLater = allOf(where('runAt', '>', now), where('runAt', '<=', wrongTime + 60 * minutaMs))
  await forEachMatching<QueuedWork>(documents, [jobQueueCollection], isLater, async ({ id, runAt, attempts }) => {
    // A failed one was to be tried again within the hour.
    if (runAt <= wrongTime + minutaMs || attempts > 0) await documents.update([jobQueueCollection, id], { runAt: now })
  })
}
