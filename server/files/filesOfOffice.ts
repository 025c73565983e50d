import { documentIdIn, not, where } from '@/core/database/documents'
import { leadIndexCollection, storagePath } from '@/core/paths'
import { allRules } from '../access/allRules'
import type { Services } from '../services'
import type { StoredFile } from './store'

const officeFolders = allRules.flatMap(({ lifecycle }) => lifecycle.officeFolders ?? [])

const leadIdOf = ({ path }: StoredFile) => path.split('/')[2]

/** What a helper adds to a client lent from outside lies under his own office, but belongs to the client's. */
export async function filesOfOffice(
  { documents, files }: Pick<Services, 'documents' | 'files'>,
  orgId: string,
): Promise<StoredFile[]> {
  const stored = (await Promise.all(officeFolders.map((folder) => files.list(`${storagePath(folder, orgId)}/`)))).flat()
  const ofOtherOffices = [documentIdIn(stored.map(leadIdOf)), not(where('orgId', '==', orgId))]
  const foreign = new Set((await documents.list([leadIndexCollection], ofOtherOffices)).map(({ id }) => id))
  return stored.filter((file) => !foreign.has(leadIdOf(file)))
}
