import type { Data } from '@/core/database/documents'
import { nextTask } from './pacing'

const recordsAtOnce = 200
/** The engine shares shorter ones by itself. */
const shortestShared = 11

/**
 * What records repeat, such as the wording of a consent, takes its room only once afterwards: an eighth of the page's memory
 * with ten thousand clients. Done while they are read, it would hold up the first picture.
 */
export async function shareTexts(records: Iterable<Data>): Promise<void> {
  let texts = new Map<string, string>()
  let count = 0
  for (const record of records) {
    if (count++ % recordsAtOnce === 0) {
      await nextTask()
      texts = new Map()
    }
    shareWithin(record, texts)
  }
}

function shareWithin(holder: Data, texts: Map<string, string>): void {
  for (const name in holder) {
    const value = holder[name]
    if (typeof value === 'object' && value) shareWithin(value as Data, texts)
    else if (typeof value === 'string' && value.length >= shortestShared) {
      const known = texts.get(value)
      if (known === undefined) texts.set(value, value)
      else holder[name] = known
    }
  }
}
