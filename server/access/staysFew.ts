import { type Condition, limitTo } from '@/core/database/documents'
import type { Attempt } from './rulesFor'

/**
 * For what others can pile up on somebody, and the server looks through whenever he does anything. Whatever the batch
 * writes along with it counts too.
 */
export async function staysFew(write: Attempt, condition: Condition, most: number): Promise<boolean> {
  const stored = await write.list(write.path.slice(0, -1), [condition, limitTo(most)])
  return stored.length + write.batch.length <= most
}
