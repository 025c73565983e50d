// The ids of writes: `<sender>:<number>`. A sender's entries take effect in the order of their numbers.
import { DatabaseError } from '@/core/database/documents'
import { isModestJson } from '@/core/limits/isModestJson'
import type { Write } from '@/core/database/query'
import { limits, type Entry } from '@/core/database/wire'
import { newDocumentId } from './newDocumentId'

export function newSender(): () => string {
  const sender = newDocumentId()
  let lastNumber = 0
  return () => `${sender}:${++lastNumber}`
}

/** Whether a row that names these entries holds the effect of this one. */
export function isContained(entryId: string, contains: readonly string[] = []): boolean {
  const [sender, number] = entryId.split(':')
  return contains.some((latest) => latest.startsWith(`${sender}:`) && Number(latest.split(':')[1]) >= Number(number))
}

const roomForEnvelope = 2 ** 20

/** What the server would close the socket for must never lie in the queue. */
export function checkSize(writes: Write[]): void {
  if (writes.length > limits.writesInEntry) throw new DatabaseError('invalid-argument', 'Too many writes at once')
  const text = JSON.stringify(writes)
  if (
    !isModestJson(text, limits.entry) ||
    new TextEncoder().encode(text).length > limits.messageBytes - roomForEnvelope
  ) {
    throw new DatabaseError('resource-exhausted', 'Too much data at once')
  }
}

const comfortableMessageLength = 500_000

/** As many from the front as go into one message. */
export function firstMessageOf(entries: readonly Entry[]): Entry[] {
  const message: Entry[] = []
  let length = 0
  for (const entry of entries.slice(0, limits.entriesInMessage)) {
    length += JSON.stringify(entry).length
    if (message.length > 0 && length > comfortableMessageLength) break
    message.push(entry)
  }
  return message
}
