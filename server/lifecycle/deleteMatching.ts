import { type Condition, limitTo, type Path, type Stored, type Writer } from '@/core/database/documents'
import type { Documents } from '../database/contract'

const portion = 200
/** What hangs on a record lies in many collections, which are asked one after the other. */
const atOnce = 8

/**
 * In portions, since there may be thousands. `first` removes what hangs on a record while that still names it; `alongside`
 * writes what must stand if it is gone.
 */
export async function deleteMatching<T>(
  documents: Documents,
  collection: Path,
  condition: Condition,
  first?: (record: Stored<T>) => Promise<void>,
  alongside?: (batch: Writer, id: string) => void,
): Promise<void> {
  let records: Stored<T>[]
  do {
    records = await documents.list<T>(collection, [condition, limitTo(portion)])
    for (let start = 0; first && start < records.length; start += atOnce)
      await Promise.all(records.slice(start, start + atOnce).map(first))
    if (records.length > 0)
      await documents.batch((batch) => {
        for (const { id } of records) {
          batch.delete([...collection, id])
          alongside?.(batch, id)
        }
      })
  } while (records.length === portion)
}
