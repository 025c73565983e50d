import { DatabaseError, type DatabaseErrorCode } from '@/core/database/documents'
import type { Query } from '@/core/database/query'
import { listPath, type ListMark, type Row } from '@/core/database/wire'
import { connectionNeeded } from './errors'
import { nextTask } from './pacing'

interface ListRequest {
  address: string
  token: string
  query: Query
  signal: AbortSignal
}

/** The first delivery of a long list, block by block. Gives the mark to listen from. */
export async function fetchList(
  { address, token, query, signal }: ListRequest,
  onBlock: (rows: Row[]) => void,
): Promise<ListMark> {
  const response = await fetch(address + listPath, {
    method: 'POST',
    headers: { authorization: `Bearer ${token}`, 'content-type': 'application/json' },
    body: JSON.stringify(query),
    signal,
  })
  if (!response.ok || !response.body) throw await refusalOf(response)

  let mark: ListMark | undefined
  for await (const line of linesOf(response.body)) {
    signal.throwIfAborted()
    const part = JSON.parse(line) as ListMark | Row[] | null
    if (part === null && mark) return mark
    if (Array.isArray(part)) {
      onBlock(part)
      // Many blocks can have arrived at once.
      await nextTask()
    } else {
      mark = part ?? undefined
    }
  }
  throw connectionNeeded()
}

async function refusalOf(response: Response): Promise<DatabaseError> {
  const { code } = (await response.json()) as { code?: DatabaseErrorCode }
  return code && response.status < 500 ? new DatabaseError(code) : connectionNeeded()
}

const lineFeed = 10

async function* linesOf(body: ReadableStream<Uint8Array>): AsyncGenerator<string> {
  const reader = body.getReader()
  const decoder = new TextDecoder()
  let line = ''
  for (let read = await reader.read(); !read.done; read = await reader.read()) {
    let bytes = read.value
    for (let end = bytes.indexOf(lineFeed); end >= 0; end = bytes.indexOf(lineFeed)) {
      yield line + decoder.decode(bytes.subarray(0, end))
      line = ''
      bytes = bytes.subarray(end + 1)
    }
    line += decoder.decode(bytes, { stream: true })
  }
  if (line) yield line
}
