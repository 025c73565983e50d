import { Zip, ZipDeflate, ZipPassThrough } from 'fflate'
import { filesOfOffice } from '../../../files/filesOfOffice'
import type { Services } from '../../../services'
import { recordFiles } from './officeContents'

const sliceBytes = 256 * 1024

/** Packing takes the processor, so it goes in slices between which the server answers others. */
async function* inSlices(bytes: Buffer): AsyncGenerator<Buffer> {
  for (let start = 0; start < bytes.length; start += sliceBytes) {
    yield bytes.subarray(start, start + sliceBytes)
    await new Promise(setImmediate)
  }
}

/** The ZIP, made while it is being sent: an office's files need not fit into memory, and no copy stays behind. */
export async function* packOffice(services: Services, orgId: string): AsyncGenerator<Uint8Array> {
  const packed: Uint8Array[] = []
  const zip = new Zip((error, chunk) => {
    if (error) throw error
    packed.push(chunk)
  })

  async function* add(entry: ZipDeflate | ZipPassThrough, content: AsyncIterable<Buffer>) {
    zip.add(entry)
    for await (const piece of content) {
      entry.push(piece)
      yield* packed.splice(0)
    }
    entry.push(new Uint8Array(), true)
  }

  for await (const { name, bytes } of recordFiles(services, orgId)) yield* add(new ZipDeflate(name), inSlices(bytes))
  // Scans, pictures and PDFs are packed already.
  for (const file of await filesOfOffice(services, orgId)) {
    yield* add(new ZipPassThrough(`pliki/${file.path}`), services.files.read(file))
  }
  zip.end()
  yield* packed
}
