// What others have written can be made to take for ever, or all memory. It is read, and set as PDF, in a thread of its
// own, where it holds up nobody and ends in time.
import { fileURLToPath } from 'node:url'
import { Worker } from 'node:worker_threads'
import { asBuffer } from './asBuffer'
import type { Tasks } from './tasks'

const mostMs = 20_000
/** An insurer's terms may have hundreds of pages. */
const mostMsOf: Partial<Record<keyof Tasks, number>> = { readPdfPages: 180_000 }
const resourceLimits = { maxOldGenerationSizeMb: 512 }
/** Of each task, so that long terms keep no applicant waiting. */
const mostAtOnce = 2

const workerFile = process.env.TEST_WORKER ?? fileURLToPath(new URL('./worker.js', import.meta.url))

const running = new Map<keyof Tasks, number>()
const waiting: { task: keyof Tasks; begin: () => void }[] = []

/** Rejects when the task fails, and when it takes too long or too much. */
export async function runApart<T extends keyof Tasks>(
  task: T,
  ...given: Parameters<Tasks[T]>
): Promise<Awaited<ReturnType<Tasks[T]>>> {
  const count = running.get(task) ?? 0
  if (count < mostAtOnce) running.set(task, count + 1)
  else await new Promise<void>((begin) => waiting.push({ task, begin }))
  try {
    return await inWorker<Awaited<ReturnType<Tasks[T]>>>(task, given)
  } finally {
    const next = waiting.findIndex((one) => one.task === task)
    // The place goes on to him who waits.
    if (next >= 0) waiting.splice(next, 1)[0].begin()
    else running.set(task, running.get(task)! - 1)
  }
}

function inWorker<Result>(task: keyof Tasks, given: unknown[]): Promise<Result> {
  const worker = new Worker(workerFile, { workerData: { task, given }, resourceLimits })
  return new Promise<Result>((resolve, reject) => {
    const timer = setTimeout(() => reject(new Error(`${task} took too long`)), mostMsOf[task] ?? mostMs)
    worker.once('message', (result: Result) => resolve(asBuffer(result)))
    worker.once('error', reject)
    worker.once('exit', () => {
      clearTimeout(timer)
      reject(new Error(`${task} ended without a result`))
    })
  }).finally(() => worker.terminate())
}
