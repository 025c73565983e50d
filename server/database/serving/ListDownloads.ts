import { PassThrough, type Readable, type Writable } from 'node:stream'
import { finished } from 'node:stream/promises'
import { constants, createBrotliCompress, createGzip } from 'node:zlib'
import { DatabaseError } from '@/core/database/documents'
import { blockSize, type ListMark } from '@/core/database/wire'
import type { Engine } from '../openDocumentStore'
import { copyFor, rowText } from '../reading/copies'
import type { Selection } from '../reading/Selection'
import { columnsSql, orderSql, whereSql } from '../reading/selectionSql'
import { inTransaction } from '../storage/sql'
import type { StoredDocument } from '../storage/StoredDocument'
import { positionSql } from '../storage/tables'

/** How long the documents are shows the first block. */
const firstBlockSize = 20
const mostBlockBytes = 4 * 2 ** 20

/** As small as the gzip of twice the work. Browsers take Brotli only over https and on localhost. */
const brotli = {
  flush: constants.BROTLI_OPERATION_FLUSH,
  chunkSize: 256 * 1024,
  params: { [constants.BROTLI_PARAM_QUALITY]: 3, [constants.BROTLI_PARAM_MODE]: constants.BROTLI_MODE_TEXT },
}
const gzip = { level: 1, flush: constants.Z_SYNC_FLUSH, chunkSize: 256 * 1024 }

export type ListEncoding = 'br' | 'gzip'

interface Download {
  chunks: Buffer[]
  readers: PassThrough[]
  isRead: Promise<void>
}

/** More than the tabs of one person ever open together. */
const mostOfAccount = 16
/** Whoever takes nothing for so long is cut off; his browser asks again. */
const patienceMs = 30_000

/** Long lists, compressed, from one snapshot. Whoever asks for the same view meanwhile shares the read. */
export class ListDownloads {
  private readonly running = new Map<string, Download>()
  private readonly untaken = new Map<string, number>()

  constructor(private readonly engine: Engine) {}

  /** `isRead` settles when the database has given everything, whether or not anybody still takes it. */
  open(selection: Selection, encoding: ListEncoding, uid: string): { lines: Readable; isRead: Promise<void> } {
    const view = this.engine.viewOf(selection)
    const reader = this.readerFor(uid)
    const download = this.running.get(`${encoding} ${view}`) ?? this.start(selection, view, encoding)
    for (const chunk of download.chunks) reader.write(chunk)
    download.readers.push(reader)
    return { lines: reader, isRead: download.isRead }
  }

  private readerFor(uid: string): PassThrough {
    const count = this.untaken.get(uid) ?? 0
    if (count >= mostOfAccount) throw new DatabaseError('unavailable')
    this.untaken.set(uid, count + 1)

    const reader = new PassThrough()
    let takenBefore = -1
    let taken = 0
    reader.pause().on('data', (chunk: Buffer) => (taken += chunk.length))
    const timer = setInterval(() => {
      if (reader.readableLength > 0 && taken === takenBefore) reader.destroy()
      takenBefore = taken
    }, patienceMs).unref()
    reader.once('close', () => {
      clearInterval(timer)
      const left = this.untaken.get(uid)! - 1
      if (left > 0) this.untaken.set(uid, left)
      else this.untaken.delete(uid)
    })
    return reader
  }

  /** Reads on by itself: an open transaction must not wait for a slow browser. */
  private start(selection: Selection, view: string, encoding: ListEncoding): Download {
    const download: Download = { chunks: [], readers: [], isRead: Promise.resolve() }
    const lines = encoding === 'br' ? createBrotliCompress(brotli) : createGzip(gzip)
    lines.on('data', (chunk: Buffer) => {
      download.chunks.push(chunk)
      for (const reader of download.readers) if (!reader.destroyed) reader.write(chunk)
    })
    this.running.set(`${encoding} ${view}`, download)

    download.isRead = this.read(selection, view, lines)
      .then(() => finished(lines.end()))
      // Without its last line the browser knows that the list broke off.
      .catch((error: unknown) => {
        lines.destroy()
        this.engine.report(error, 'reading a long list')
      })
      .finally(() => {
        this.running.delete(`${encoding} ${view}`)
        for (const reader of download.readers) reader.end()
      })
    return download
  }

  private read(selection: Selection, view: string, lines: Writable): Promise<void> {
    return inTransaction(this.engine.pool, 'isolation level repeatable read read only', async (sql) => {
      const [{ position }] = await sql<{ position: number }>(`select ${positionSql} as position`)
      lines.write(`${JSON.stringify({ view, position } satisfies ListMark)}\n`)

      const values: unknown[] = []
      await sql(
        `declare list no scroll cursor for select ${columnsSql(selection)} from documents
         where ${whereSql(selection, values)} ${selection.order ? orderSql(selection) : ''}`,
        values,
      )
      let block: StoredDocument[]
      let isLast: boolean
      let size = firstBlockSize
      do {
        block = await sql<StoredDocument>(`fetch ${size} from list`)
        const rows = block.map((document) => rowText(copyFor(selection.trim, document)))
        const text = rows.join(',')
        if (text) lines.write(`[${text}]\n`)
        isLast = block.length < size
        size = Math.min(Math.ceil((size * mostBlockBytes) / text.length), blockSize)
      } while (!isLast)
      lines.write('null\n')
    })
  }
}
