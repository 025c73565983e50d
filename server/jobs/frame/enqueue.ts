import type { Writer } from '@/core/database/documents'
import { newId } from '@/core/ids'

export const jobQueueCollection = 'job_queue'

export interface QueuedWork {
  job: string
  payload: unknown
  /** Taking the work moves this on, so that it comes up again should the server die over it. */
  runAt: number
  attempts: number
}

/** Queues work for the job of that name, together with the other writes of the batch or transaction. */
export function enqueue(writer: Writer, job: string, payload: object, runAt = Date.now()): void {
  writer.create([jobQueueCollection, newId()], { job, payload, runAt, attempts: 0 } satisfies QueuedWork)
}
