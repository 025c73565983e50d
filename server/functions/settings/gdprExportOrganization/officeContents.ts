import { type Data, where } from '@/core/database/documents'
import * as paths from '@/core/paths'
import { withoutFields } from '../../../access/fields'
import { filesOfOffice } from '../../../files/filesOfOffice'
import { exportedLists } from '../../../lifecycle/exportRecords'
import type { Services } from '../../../services'

type Sources = Pick<Services, 'documents' | 'files'>

export interface RecordFile {
  name: string
  bytes: Buffer
}

function jsonFile(name: string, content: unknown): RecordFile {
  return { name: `${name}.json`, bytes: Buffer.from(JSON.stringify(content, null, 1)) }
}

/** One at a time, so that only one list is in memory. */
export async function* recordFiles({ documents }: Sources, orgId: string): AsyncGenerator<RecordFile> {
  const office = await documents.find<Data>(paths.organizationPath(orgId))
  yield jsonFile('biuro', withoutFields(office ?? { id: orgId }, ['apiKey']))
  const ofOffice = where('orgId', '==', orgId)
  for await (const { name, records } of exportedLists({ documents, export: 'inOfficeExport', rows: ofOffice }))
    yield jsonFile(name, records)
}

export async function measureOffice(sources: Sources, orgId: string) {
  const klienci = await sources.documents.count([paths.leadsCollection], [where('orgId', '==', orgId)])
  const stored = await filesOfOffice(sources, orgId)
  let bytes = stored.reduce((sum, { size }) => sum + size, 0)
  for await (const file of recordFiles(sources, orgId)) bytes += file.bytes.length
  return { klienci, pliki: stored.length, bytes }
}
