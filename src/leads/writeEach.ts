import type { Writer } from '@/core/database/documents'
import { translate } from '@/core/texts/text'
import type { ToastMessage } from '@/ui/toastMessage'
import { db, isOffline, runBatch } from '@/platform/database'

const batchSize = 100

/** Writes many records, of which some may be refused without harm to the others. Gives those that were written. */
export async function writeEach<Item>(
  items: readonly Item[],
  write: (batch: Writer, item: Item) => void,
): Promise<Item[]> {
  async function attempt(some: Item[]): Promise<Item[]> {
    try {
      await runBatch(db, (batch) => some.forEach((item) => write(batch, item)))
      return some
    } catch (error) {
      if (some.length > 1) return (await Promise.all(some.map((item) => attempt([item])))).flat()
      console.warn('Zapis zbiorczy: pominięto rekord:', error)
      return []
    }
  }

  // What waits for the connection is refused as a whole, when nobody tries again.
  const size = (await isOffline(db).catch(() => false)) ? 1 : batchSize
  const written: Item[] = []
  for (let from = 0; from < items.length; from += size) {
    written.push(...(await attempt(items.slice(from, from + size))))
  }
  return written
}

/** `done` when everything was written, else an error that says how much was. */
export function bulkOutcome(written: number, asked: number, done: string): ToastMessage {
  if (written === asked) return { type: 'success', message: done }
  return { type: 'error', message: translate('kosz.zapisanoCzesc', { zapisane: written, wszystkie: asked }) }
}
