import { Zip, ZipDeflate, ZipPassThrough } from 'fflate'
import type { Services } from '../../../services'
import { hiddenClients, type Reader } from './hiddenClients'
import { exportedFiles, type RecordFile, recordFiles } from './officeContents'

/** A name from a Mac or a phone may hold what Windows cannot unpack. Paths differ by their time. */
const forWindows = (path: string) => path.replace(/[<>:"|?*]/g, '_')

/** The ZIP, made while it is being sent: an office's files need not fit into memory, and no copy stays behind. */
export async function* packOffice(services: Services, orgId: string, reader: Reader): AsyncGenerator<Uint8Array> {
  const packed: Uint8Array[] = []
  const zip = new Zip((error, chunk) => {
    if (error) throw error
    packed.push(chunk)
  })

  async function* add(entry: ZipDeflate | ZipPassThrough, content: RecordFile['content']) {
    zip.add(entry)
    for await (const piece of content) {
      entry.push(piece)
      yield* packed.splice(0)
    }
    entry.push(new Uint8Array(), true)
  }

  const hidden = await hiddenClients(services.documents, orgId, reader)
  for await (const { name, content } of recordFiles(services, orgId, hidden)) yield* add(new ZipDeflate(name), content)
  // Scans, pictures and PDFs are packed already.
  for (const file of await exportedFiles(services, orgId, hidden)) {
    yield* add(new ZipPassThrough(`pliki/${forWindows(file.path)}`), services.files.read(file))
  }
  zip.end()
  yield* packed
}
