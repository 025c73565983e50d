import { once } from 'node:events'
import { Worker } from 'node:worker_threads'
import type { Writer } from '@/core/database/documents'
import { collectWrites } from '@/core/database/query'
import { socketPath } from '@/core/database/wire'
import type { TestPerson, TestServer } from '@server/testing/startTestServer'

/** What a connection says over and over, and once before. "@@" becomes a new number each time. */
export interface Speech {
  messages: object[]
  first?: object[]
}

export async function startTalking(server: TestServer, { token }: TestPerson, speech: Speech, ahead: number) {
  const text = (message: object) => JSON.stringify(message).replaceAll('"@@"', '@@')
  const workerData = {
    url: server.url.replace(/^http/, 'ws') + socketPath,
    token,
    first: speech.first?.map(text) ?? [],
    messages: speech.messages.map(text),
    ahead,
    pauseMs: 10,
  }
  const worker = new Worker('./bench/support/talker.js', { workerData })
  await once(worker, 'message')
  worker.postMessage('start')
  return async (): Promise<{ waits: number[]; answered: number; refused: string[] }> => {
    worker.postMessage('stop')
    return (await once(worker, 'message'))[0]
  }
}

/** An entry that comes again under its id is answered, but not done again. */
let senders = 0

export function writing(write: (batch: Writer) => void): Speech {
  const batch = collectWrites()
  write(batch)
  return { messages: [{ t: 'write', n: '@@', entries: [{ id: `bench${++senders}:@@`, writes: batch.writes }] }] }
}
