/*
 * Runs the one task named in `workerData`, with its byte arguments made Buffers again, and posts
 * the result.
 */
import { parentPort, workerData } from 'node:worker_threads'
import { asBuffer } from './asBuffer'
import { type Tasks, tasks } from './tasks'

const { task, given } = workerData as { task: keyof Tasks; given: unknown[] }
const work = tasks[task] as (...given: unknown[]) => unknown
parentPort!.postMessage(await work(...given.map(asBuffer)))
