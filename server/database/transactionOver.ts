/*
 * Joins a caller's `find` to a collector of writes: reads run at once, while writes only pile up
 * in `writes` until the caller applies them.
 */
import { DatabaseError, type Path, type Transaction } from '@/core/database/documents'
import { collectWrites, type Write } from '@/core/database/writes'

/** A transaction that reads through `find` and notes its writes. */
export function transactionOver(find: Transaction['find']): { tx: Transaction; writes: Write[] } {
  const writer = collectWrites()
  async function read<T>(path: Path) {
    const record = await find<T>(path)
    if (!record) throw new DatabaseError('not-found')
    return record
  }
  return { tx: Object.assign(writer, { find, read }), writes: writer.writes }
}
