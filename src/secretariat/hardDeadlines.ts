import { newHardDeadline, type NewHardDeadline } from '@/core/hardDeadlines'
import { hardDeadlinesCollection } from '@/core/paths'
import { addDocument, type Database } from '@/platform/database'

/** Gives the new deadline's id. */
export async function createHardDeadline(db: Database, said: NewHardDeadline): Promise<string> {
  return addDocument(db, [hardDeadlinesCollection], newHardDeadline(said))
}
