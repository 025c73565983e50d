import { inflateSync } from 'node:zlib'

/** Far more than the objects of any real document come to. */
const mostInflated = 32 * 1024 * 1024
/** Counted for every stream, so that a million empty ones don't keep the server busy. */
const leastCounted = 4096

/** Each letter of a PDF's names may also be written as its hexadecimal code. */
function pdfName(...names: string[]): RegExp {
  const letters = (name: string) => [...name].map((letter) => `(?:${letter}|#${letter.charCodeAt(0).toString(16)})`)
  return new RegExp(`/(?:${names.map((name) => letters(name).join('')).join('|')})(?![\\w#])`, 'gi')
}

const running = pdfName('JavaScript', 'Launch')
const objectStream = pdfName('ObjStm')
const streamStart = /stream\r?\n/g

/** Whether it holds scripts or starts programs. What a password protects is not looked into. */
export function pdfRunsCode(bytes: Buffer): boolean {
  const text = bytes.toString('latin1')
  if (!text.startsWith('%PDF-')) return false
  if (text.search(running) >= 0) return true

  let left = mostInflated
  let start = 0
  for (const { index } of text.matchAll(objectStream)) {
    // Of the same stream as the one before it.
    if (index < start) continue
    streamStart.lastIndex = index
    if (!streamStart.test(text)) break
    start = streamStart.lastIndex
    const stream = inflated(bytes.subarray(start), left)
    // What swells without end is no document.
    if (stream === null || stream.objects.search(running) >= 0) return true
    left -= Math.max(stream.objects.length, stream.bytesRead, leastCounted)
    if (left <= 0) return true
  }
  return false
}

/** Null when it would take more than `most` bytes; empty when it is not compressed in this way. */
function inflated(bytes: Buffer, most: number): { objects: string; bytesRead: number } | null {
  try {
    const { buffer, engine } = inflateSync(bytes, { maxOutputLength: most, info: true }) as unknown as InflateInfo
    return { objects: buffer.toString('latin1'), bytesRead: engine.bytesWritten }
  } catch (error) {
    return (error as { code?: string }).code === 'ERR_BUFFER_TOO_LARGE' ? null : { objects: '', bytesRead: 0 }
  }
}

/** What `info` makes of the answer, which the types of Node leave out. */
interface InflateInfo {
  buffer: Buffer
  engine: { bytesWritten: number }
}
