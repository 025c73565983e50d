/*
 * Gathers what an office's export consists of, once as content to pack and once as mere numbers.
 * Both ways take their lists from `listsOf` and their files from `exportedFiles`, so the measure
 * and the archive cover the same things. Records flow one at a time from the database through
 * `allShown`, which masks or drops them, into `jsonList`, which turns them into pieces of text.
 */
import { type Data, type Path, where } from '@/core/database/documents'
import * as paths from '@/core/database/paths'
import type { Documents } from '../../../database/contract'
import { withoutFields } from '../../../access/fields'
import { filesOfOffice, recordIdOf } from '../../../files/filesOfOffice'
import type { StoredFile } from '../../../files/store'
import { exportedLists } from '../../../lifecycle/exportRecords'
import type { Services } from '../../../services'
import { type HiddenClients, hiddenClients, type Reader } from './hiddenClients'

type Sources = Pick<Services, 'documents' | 'files'>

export interface RecordFile {
  name: string
  content: Iterable<Buffer> | AsyncIterable<Buffer>
}

const pieceLength = 256 * 1024

/** Writing and packing take the processor, so the server answers others between the pieces. */
async function* jsonList(records: AsyncIterable<object>): AsyncGenerator<Buffer> {
  let text = '['
  let separator = ''
  for await (const record of records) {
    text += `${separator}\n${JSON.stringify(record, null, 1)}`
    separator = ','
    // Counted in characters, and checked after a whole record is added, so a piece may be longer
    // than this.
    if (text.length < pieceLength) continue
    yield Buffer.from(text)
    text = ''
    await new Promise(setImmediate)
  }
  // Closes the list and sends what is left. With no records at all this gives '[', a new line and
  // ']', which is still valid JSON.
  yield Buffer.from(`${text}\n]`)
}

function listsOf(documents: Documents, orgId: string) {
  return exportedLists({ documents, export: 'inOfficeExport', rows: where('orgId', '==', orgId) })
}

async function* allShown(records: AsyncIterable<object>, collection: Path, hidden: HiddenClients) {
  for await (const record of records) {
    const shown = hidden.shown(collection.at(-1)!, record)
    if (shown) yield shown
  }
}

export async function* recordFiles(
  { documents }: Sources,
  orgId: string,
  hidden: HiddenClients,
): AsyncGenerator<RecordFile> {
  const office = await documents.find<Data>(paths.organizationPath(orgId))
  // An office without a record of its own still gets a biuro.json, holding just its id.
  const ownRecord = withoutFields(office ?? { id: orgId }, ['apiKey'])
  yield { name: 'biuro.json', content: [Buffer.from(JSON.stringify(ownRecord, null, 1))] }
  for await (const { name, collection, records } of listsOf(documents, orgId))
    yield { name: `${name}.json`, content: jsonList(allShown(records, collection, hidden)) }
}

export async function exportedFiles(sources: Sources, orgId: string, hidden: HiddenClients): Promise<StoredFile[]> {
  return (await filesOfOffice(sources, orgId)).filter((file) => !hidden.hasFilesOf(recordIdOf(file)))
}

/** Without writing anything out: a large office takes a minute for that. */
export async function measureOffice(sources: Sources, orgId: string, reader: Reader) {
  const { documents } = sources
  const ofOffice = [where('orgId', '==', orgId)]
  const stored = await exportedFiles(sources, orgId, await hiddenClients(documents, orgId, reader))
  let bytes = stored.reduce((sum, { size }) => sum + size, 0)
  // Records are counted as they are stored, before masking and without the JSON layout, so the sum
  // is only near the real size.
  for await (const { collection } of listsOf(documents, orgId)) bytes += await documents.bytes(collection, ofOffice)
  return { klienci: await documents.count([paths.leadsCollection], ofOffice), pliki: stored.length, bytes }
}
