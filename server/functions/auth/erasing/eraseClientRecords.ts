// All that hangs on a client. A subsystem that stores something under a `leadId` adds a row here.
import { type Path, where } from '@/core/database/documents'
import * as paths from '@/core/paths'
import type { Lead } from '@/core/records/lead'
import { officeIdOf } from '@/core/people/roles'
import type { FileStore } from '../../../files/store'
import type { Services } from '../../../services'
import { deleteMatching } from './deleteMatching'

function deletedWithClient(): Path[] {
  return [
    [paths.consentsCollection],
    [paths.callEventsCollection],
    [paths.leadLoansCollection],
    [paths.mailQueueCollection],
    paths.dataPath(paths.messagesCollection),
    paths.dataPath(paths.voiceTasksCollection),
  ]
}

/** Records of somebody's work, which stay and lose the client's name. */
function blankedWithClient(): [collection: Path, blanks: object][] {
  return [
    [[paths.hardDeadlinesCollection], { leadName: '' }],
    [[paths.auditLogsCollection], { details: 'Wpis dotyczył klienta, którego dane usunięto.' }],
  ]
}

/** The lead itself is the caller's to delete, and last: after a failure on the way it can be asked for again. */
export async function eraseClientRecords(services: Services, lead: Lead): Promise<void> {
  const { documents, files } = services
  const ofClient = where('leadId', '==', lead.id)
  for (const collection of deletedWithClient()) await deleteMatching(documents, collection, ofClient)
  for (const [collection, blanks] of blankedWithClient()) {
    for (const { id } of await documents.list(collection, [ofClient]))
      await documents.update([...collection, id], blanks)
  }
  await eraseClaims(services, lead.id)
  await eraseFiles(files, lead)
}

async function eraseFiles(files: FileStore, lead: Lead): Promise<void> {
  for (const folder of ['documents', 'portfele']) {
    await files.deleteAll(`${paths.storagePath(folder, officeIdOf(lead), lead.id)}/`)
  }
  // What a helper from outside added lies under his own office. An address may be forged: the file's path decides.
  for (const [, key] of JSON.stringify(lead).matchAll(/\/files\/([\w-]{32})\//g)) {
    const file = await files.findByKey(key)
    if (file?.path.split('/')[2] === lead.id) await files.delete(file.path)
  }
}

function eraseClaims({ documents, files }: Services, leadId: string): Promise<void> {
  const { claimsCollection } = paths
  return deleteMatching<{ orgId: string }>(
    documents,
    [claimsCollection],
    where('leadId', '==', leadId),
    async ({ id, orgId }) => {
      for (const part of ['zdarzenia', 'dokumenty', 'medyczne'])
        await deleteMatching(documents, [claimsCollection, id, part], true)
      await files.deleteAll(`szkody/${orgId}/${id}/`)
    },
  )
}
