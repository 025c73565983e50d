// What others have written can be made to take for ever, or all memory. It is read, and set as PDF, in a thread of its
// own, where it holds up nobody and ends in time.
import { AsyncLocalStorage } from 'node:async_hooks'
import { fileURLToPath } from 'node:url'
import { Worker } from 'node:worker_threads'
import { asBuffer } from './asBuffer'
import type { Tasks } from './tasks'

const mostMs = 20_000
/** An insurer's terms may have hundreds of pages. */
const mostMsOf: Partial<Record<keyof Tasks, number>> = { readPdfPages: 180_000 }
const resourceLimits = { maxOldGenerationSizeMb: 512 }
/** Of each task, so that long terms keep no applicant waiting. One account, or address, has one of these at most. */
const mostAtOnce = 2

const workerFile = process.env.TEST_WORKER ?? fileURLToPath(new URL('./worker.js', import.meta.url))

interface Asker {
  /** A uid, or a stranger's network address. */
  account?: string
  /** Aborted when nobody waits for the answer any more. */
  signal?: AbortSignal
}

const asking = new AsyncLocalStorage<Asker>()

/** Runs what answers this person, or does his work: all that it has run apart takes his turns. */
export function askedBy<R>(asker: Asker, run: () => R): R {
  return asking.run(asker, run)
}

interface Turn {
  task: keyof Tasks
  account?: string
  /** Those of one account are a row, and whoever comes later joins at the row that is being taken. */
  row: number
  /** Until it has begun. */
  begin?: () => void
}

const turns = new Set<Turn>()
let rowNow = 0

/** Rejects when the task fails, when it takes too long or too much, and when nobody waits for it any more. */
export async function runApart<T extends keyof Tasks>(
  task: T,
  ...given: Parameters<Tasks[T]>
): Promise<Awaited<ReturnType<Tasks[T]>>> {
  const { account, signal } = asking.getStore() ?? {}
  const own = [...turns].filter((turn) => account && turn.account === account)
  const turn: Turn = { task, account, row: Math.max(rowNow, ...own.map(({ row }) => row + 1)) }
  turns.add(turn)
  try {
    await unlessAborted(signal, new Promise<void>((begin) => beginNext(Object.assign(turn, { begin }))))
    const worker = new Worker(workerFile, { workerData: { task, given }, resourceLimits })
    const result = resultOf<Awaited<ReturnType<Tasks[T]>>>(worker, task)
    return await unlessAborted(signal, result).finally(() => worker.terminate())
  } finally {
    turns.delete(turn)
    beginNext(turn)
  }
}

function beginNext({ task }: Turn): void {
  const ofTask = [...turns].filter((turn) => turn.task === task)
  const running = ofTask.filter(({ begin }) => !begin)
  const isBusy = ({ account }: Turn) => !!account && running.some((turn) => turn.account === account)
  const [next] = ofTask.filter((turn) => turn.begin && !isBusy(turn)).toSorted((a, b) => a.row - b.row)
  if (!next || running.length >= mostAtOnce) return
  rowNow = Math.max(rowNow, next.row)
  next.begin!()
  next.begin = undefined
}

function unlessAborted<R>(signal: AbortSignal | undefined, wanted: Promise<R>): Promise<R> {
  if (!signal) return wanted
  const stop = new AbortController()
  const aborted = new Promise<never>((_, reject) => {
    const giveUp = () => reject(signal.reason)
    if (signal.aborted) giveUp()
    else signal.addEventListener('abort', giveUp, { signal: stop.signal })
  })
  return Promise.race([wanted, aborted]).finally(() => stop.abort())
}

function resultOf<Result>(worker: Worker, task: keyof Tasks): Promise<Result> {
  return new Promise<Result>((resolve, reject) => {
    const timer = setTimeout(() => reject(new Error(`${task} took too long`)), mostMsOf[task] ?? mostMs)
    worker.once('message', (result: Result) => resolve(asBuffer(result)))
    worker.once('error', reject)
    worker.once('exit', () => {
      clearTimeout(timer)
      reject(new Error(`${task} ended without a result`))
    })
  })
}
