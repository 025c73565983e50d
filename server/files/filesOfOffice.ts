import { documentIdIn, not, where } from '@/core/database/documents'
import { leadIndexCollection, storagePath } from '@/core/database/paths'
import type { LeadIndexRecord } from '@/core/records/lead'
import { allRules } from '../access/allRules'
import { patternSegments } from '../database/matchesPattern'
import type { Services } from '../services'
import type { StoredFile } from './store'

type Sources = Pick<Services, 'documents' | 'files'>

const rulesWithFolders = allRules.filter(({ lifecycle }) => lifecycle.officeFolders)

export const recordIdOf = ({ path }: StoredFile) => path.split('/')[2]

/** What a helper adds to a client lent from outside lies under his own office, but belongs to the client's. */
export async function filesOfOffice(sources: Sources, orgId: string): Promise<StoredFile[]> {
  const stored = (await Promise.all(rulesWithFolders.map((rules) => filesUnder(sources, rules, orgId)))).flat()
  const ofOtherOffices = [documentIdIn(stored.map(recordIdOf)), not(where('orgId', '==', orgId))]
  const foreign = new Set((await sources.documents.list([leadIndexCollection], ofOtherOffices)).map(({ id }) => id))
  return [...stored.filter((file) => !foreign.has(recordIdOf(file))), ...(await broughtFiles(sources, orgId))]
}

async function filesUnder({ files }: Sources, rules: (typeof rulesWithFolders)[number], orgId: string) {
  const folders = rules.lifecycle.officeFolders!.map((folder) => files.list(`${storagePath(folder, orgId)}/`))
  return (await Promise.all(folders)).flat()
}

/** Those of clients whom somebody brought along lie where he worked before. */
async function broughtFiles(sources: Sources, orgId: string): Promise<StoredFile[]> {
  const { documents } = sources
  const ofOffice = where('orgId', '==', orgId)
  const brought = [ofOffice, where('cameFrom.orgId', '>', '')]
  const clients = await documents.list<LeadIndexRecord>([leadIndexCollection], brought)
  const found: StoredFile[] = []
  for (const from of new Set(clients.map(({ cameFrom }) => cameFrom!.orgId))) {
    for (const rules of rulesWithFolders) {
      const stored = await filesUnder(sources, rules, from)
      const path = patternSegments(rules.collection)
      const here = new Set(await documents.ids(path, [ofOffice, documentIdIn(stored.map(recordIdOf))]))
      found.push(...stored.filter((file) => here.has(recordIdOf(file))))
    }
  }
  return found
}
