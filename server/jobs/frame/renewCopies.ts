import type { Data } from '@/core/database/documents'
import type { Follower } from '../../database/contract'
import { changeSchema } from '../../database/schema'
import type { Services } from '../../services'
import type { Job } from './job'

/** One document: for each job that keeps copies, the forms in which they are stored. */
const copyFormatsPath = ['copy_formats', 'stored']

/**
 * Brings the copies that followers keep into the form of this version, before anybody reads them. Other servers that
 * start meanwhile wait for it. The forms are noted at the end, so whatever breaks it off, the next start does it again.
 */
export async function renewCopies(
  { pool, store, documents, log }: Pick<Services, 'pool' | 'store' | 'documents' | 'log'>,
  jobs: Record<string, Job>,
): Promise<void> {
  const keepers = Object.entries(jobs).flatMap(([job, { followers = [] }]) => {
    const keeping = followers.filter(({ copyFormat }) => copyFormat !== null) as Follower[]
    const formats = keeping.map(({ collection, copyFormat }) => `${collection} ${copyFormat}`).join()
    return formats ? [{ job, formats, keeping }] : []
  })
  await changeSchema(pool, async () => {
    const stored = await documents.find<Data>(copyFormatsPath)
    const outdated = keepers.filter(({ job, formats }) => stored?.[job] !== formats)
    if (outdated.length === 0) return
    log.info({ jobs: outdated.map(({ job }) => job) }, 'making stored copies anew')
    await store.renewCopies(outdated.flatMap(({ keeping }) => keeping))
    await documents.set(copyFormatsPath, Object.fromEntries(keepers.map(({ job, formats }) => [job, formats])))
    log.info('stored copies are up to date')
  })
}
