/*
 * Turns one call into one `Frame`: a document, a list, a count or the answers to a batch of
 * writes. `CallMessage` leaves paths, queries and the contents of entries unchecked, so they are
 * checked on the way. A fault in a get, read or count is thrown and ends the call. Write entries
 * are settled one after another through `answerEntry`, where a refusal becomes that entry's own
 * answer and the next one still gets its turn.
 */
import { DatabaseError, type Path } from '@/core/database/documents'
import { checkPath } from '@/core/database/writes'
import { type Rights, WrongFieldType } from '../contract'
import { Frame } from '../live/Frame'
import { letOthersIn } from '../letOthersIn'
import type { Engine } from '../openDocumentStore'
import { copyFor, missingRowText, rowText } from '../reading/copies'
import { addressKey, addressOf } from '../storage/address'
import { SqlFailure } from '../storage/sql'
import { keysPass, type StoredDocument } from '../storage/StoredDocument'
import type { WriteRequest } from '../writing/Plan'
import { refusalCode } from '../writing/planWrite'
import type { Written } from '../writing/Writes'
import { checkedEntry, checkedListQuery, type CallMessage, type UncheckedEntry } from './messages'

/**
 * `bytes`: the length of the call. `rights` is asked anew for every entry of a write, since one may change them for the
 * next.
 */
export async function answerCall(
  engine: Engine,
  rights: () => Promise<Rights>,
  call: CallMessage,
  bytes: number,
): Promise<Frame> {
  const { reads } = engine
  switch (call.t) {
    case 'get': {
      const path = checkPath(call.path, 'document')
      const his = await rights()
      // A refusal would tell the page that the document is no longer his.
      if (his.isHeld(path.slice(0, -1))) throw new DatabaseError('unavailable')
      const document = await reads.get(his, path)
      return new Frame('rows', `"rows":[${document ? rowText(document) : missingRowText(addressOf(path).id, 0)}]`)
    }
    case 'read': {
      const documents = await reads.list(await rights(), checkedListQuery(call.query))
      return new Frame('rows', await rowsInPieces(documents))
    }
    case 'count':
      return new Frame('count', `"count":${await reads.count(await rights(), checkedListQuery(call.query))}`)
    case 'write': {
      const answers: string[] = []
      const cameAt = Date.now()
      for (const entry of call.entries) {
        // Only the difference between two times of the sender's clock counts, so it does not
        // matter how far that clock is off. With `cameAt` 10000, `sentAt` 5000 and `madeAt` 4200
        // the result is 9200. Without `madeAt` the difference is -Infinity, which becomes 0, and
        // the entry counts as made on arrival.
        const madeAt = cameAt - Math.max(0, (call.sentAt ?? 0) - (entry.madeAt ?? Infinity))
        answers.push(await answerEntry(engine, await rights(), { ...entry, madeAt, bytes }))
      }
      return new Frame('answers', `"answers":[${answers.join(',')}]`)
    }
  }
}

const pieceBytes = 500_000

/** A list can come to many megabytes. */
async function rowsInPieces(documents: StoredDocument[]): Promise<Buffer> {
  const pieces: Buffer[] = []
  let piece = '"rows":['
  for (const [n, document] of documents.entries()) {
    piece += (n > 0 ? ',' : '') + rowText(document)
    // Counted in characters after a row is added, so a piece may run over by one row. Commas go
    // before rows, so a later piece begins with one. An empty list still gives `"rows":[]`.
    if (piece.length < pieceBytes) continue
    pieces.push(Buffer.from(piece))
    await letOthersIn(piece.length)
    piece = ''
  }
  return Buffer.concat([...pieces, Buffer.from(`${piece}]`)])
}

type SentEntry = UncheckedEntry & Required<Pick<WriteRequest, 'madeAt' | 'bytes'>>

/** An `Answer` as JSON. */
async function answerEntry(engine: Engine, rights: Rights, entry: SentEntry): Promise<string> {
  // The browser then sends the whole call again, and gets the same answers to what was written before this entry.
  if (rights.writesWait) throw new DatabaseError('unavailable')
  const request = await requestOf(engine, rights, entry)
  let written: Written
  try {
    written = await engine.writes.commit(request)
  } catch (refusal) {
    // Tested first, because a failure of the database is no verdict on the entry. Thrown, it
    // leaves the whole call without answers, even for entries already written.
    if (refusal instanceof SqlFailure) throw refusal
    if (!(refusal instanceof DatabaseError)) engine.report(refusal, `in a rule or a follower${about(request)}`)
    else if (refusal instanceof WrongFieldType) engine.report(refusal, `to take a write${about(request)}`)
    return JSON.stringify({ id: entry.id, code: refusalCode(refusal) })
  }
  // Keyed by address, so a document written twice in one entry gets one row.
  const paths = new Map(request.writes.map(({ path }) => [addressKey(addressOf(path)), path]))
  const rows = await Promise.all([...paths.values()].map((path) => resultRow(engine, rights, path, written)))
  return `{"id":"${entry.id}","at":${engine.feed.positionOf(written.xid)},"rows":[${rows.join(',')}]}`
}

/** Whose write it was, and to what. Some ids are e-mail addresses, which no log may hold. */
function about({ rights, writes }: WriteRequest): string {
  const paths = writes.map(({ path }) => path.map((part) => (part.includes('@') ? '…' : part)).join('/'))
  return ` of ${rights?.uid}: ${paths.join(', ')}`
}

async function requestOf({ writes }: Engine, rights: Rights, entry: SentEntry): Promise<WriteRequest> {
  const { id, madeAt, bytes } = entry
  const request: WriteRequest = { rights, id, madeAt, bytes, writes: [] }
  try {
    Object.assign(request, checkedEntry(entry))
  } catch (refusal) {
    // Not thrown but handed on with empty `writes`, so that `commit` gets malformed entries too,
    // under their ids.
    return { ...request, refusal: refusal as Error }
  }
  const hasLostItsGround = entry.after?.length && (await writes.wasAnyRefused(rights.uid, entry.after))
  return hasLostItsGround ? { ...request, refusal: new DatabaseError('aborted') } : request
}

async function resultRow({ reads }: Engine, rights: Rights, path: Path, written: Written): Promise<string> {
  const address = addressOf(path)
  const known = written.documents.get(addressKey(address))
  // Undefined means that the commit's result does not hold the document, so it is loaded. Null is
  // already an answer: there is none.
  const document = known === undefined ? await reads.loader.load(address) : known
  const { rule, trim } = reads.sight(rights, path.slice(0, -1))
  // A document that exists but is out of sight gives the same kind of row as one that is gone.
  const isReadable = document && keysPass(rule, document.id, document.keys)
  const row = isReadable ? rowText(copyFor(trim, document)) : missingRowText(address.id, written.version)
  return `[${JSON.stringify(path)},${row}]`
}
