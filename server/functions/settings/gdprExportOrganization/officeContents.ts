// What an office's export holds. Health data of claims and people's private notes and chats are never part of it.
import { type Data, type Path, where } from '@/core/database/documents'
import * as paths from '@/core/paths'
import { onlyFields, withoutFields } from '../../../access/fields'
import { filesOfOffice } from '../../../files/filesOfOffice'
import type { Services } from '../../../services'

type Sources = Pick<Services, 'documents' | 'files'>

export interface RecordFile {
  name: string
  bytes: Buffer
}

const staffFields = ['id', 'name', 'email', 'phone', 'role', 'createdAt', 'isBlocked']

/** Records that name their office in `orgId`. A subsystem with more of them adds a row. */
function recordLists(): { name: string; collection: Path; copy?: (record: Data) => Data }[] {
  return [
    {
      name: 'uzytkownicy',
      collection: paths.dataPath(paths.usersCollection),
      copy: (user) => onlyFields(user, staffFields),
    },
    { name: 'klienci', collection: [paths.leadsCollection] },
    { name: 'zgody', collection: [paths.consentsCollection] },
    { name: 'polaczenia', collection: [paths.callEventsCollection] },
    { name: 'kalendarz', collection: paths.dataPath(paths.globalCalendarCollection) },
    { name: 'szkody', collection: [paths.claimsCollection], copy: withoutHealthDetails },
    { name: 'dziennik_zdarzen', collection: [paths.auditLogsCollection] },
    { name: 'logowania', collection: [paths.loginHistoryCollection] },
  ]
}

/** The kind of a personal claim tells of the client's health, and only its agent may know it. */
export function withoutHealthDetails(claim: Data): Data {
  return claim.osobowa ? { ...withoutFields(claim, ['podrodzaj', 'przewodnik', 'braki']), rodzaj: 'inne' } : claim
}

function jsonFile(name: string, content: unknown): RecordFile {
  return { name: `${name}.json`, bytes: Buffer.from(JSON.stringify(content, null, 1)) }
}

/** One at a time, so that only one list is in memory. */
export async function* recordFiles({ documents }: Sources, orgId: string): AsyncGenerator<RecordFile> {
  const office = await documents.find<Data>(paths.organizationPath(orgId))
  yield jsonFile('biuro', withoutFields(office ?? { id: orgId }, ['apiKey']))
  for (const { name, collection, copy } of recordLists()) {
    const records = await documents.list<Data>(collection, [where('orgId', '==', orgId)])
    yield jsonFile(name, copy ? records.map(copy) : records)
  }
}

export async function measureOffice(sources: Sources, orgId: string) {
  const klienci = await sources.documents.count([paths.leadsCollection], [where('orgId', '==', orgId)])
  const stored = await filesOfOffice(sources, orgId)
  let bytes = stored.reduce((sum, { size }) => sum + size, 0)
  for await (const file of recordFiles(sources, orgId)) bytes += file.bytes.length
  return { klienci, pliki: stored.length, bytes }
}
