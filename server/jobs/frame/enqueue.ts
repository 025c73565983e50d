import type { Writer } from '@/core/database/documents'
import { newId } from '@/core/ids'

export const jobQueueCollection = 'job_queue'

export interface QueuedWork {
  job: string
  payload: unknown
  /** Taking the work moves this on, so that it comes up again should the server die over it. */
  runAt: number
  attempts: number
  /** The uid of whoever caused it. Each gets his turn, so that nobody waits for another's thousand letters. */
  account?: string
  /** Still true when it is taken: the process was killed during the work. */
  isRunning?: boolean
  timesKilled?: number
  /** Since when an outside service has not taken it. */
  failingSince?: number
}

/** Queues work for the job of that name, together with the other writes of the batch or transaction. */
export function enqueue(
  writer: Writer,
  job: string,
  payload: object,
  runAt = Date.now(),
  account?: string | null,
): void {
  writer.create([jobQueueCollection, newId()], {
    job,
    payload,
    runAt,
    attempts: 0,
    account: account ?? '',
  } satisfies QueuedWork)
}
