import { constants, createInflateRaw } from 'node:zlib'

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
export async function pdfRunsCode(bytes: Buffer): Promise<boolean> {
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
    const { objects, unpacked } = await inflated(bytes.subarray(start), left)
    if (objects.search(running) >= 0) return true
    left -= Math.max(unpacked, leastCounted)
    // What swells without end is no document.
    if (left <= 0) return true
  }
  return false
}

/** A little over `most` at most. Of a damaged stream, what stands before the damage: programs read that too. */
async function inflated(bytes: Buffer, most: number): Promise<{ objects: string; unpacked: number }> {
  // Programs look neither at the checksum at its end, so it must hide nothing.
  const stream = createInflateRaw()
  stream.end(bytes.subarray(2))
  const parts: Buffer[] = []
  let unpacked = 0
  try {
    for await (const part of stream as AsyncIterable<Buffer>) {
      parts.push(part)
      unpacked += part.length
      if (unpacked >= most) break
    }
  } catch {
    // It is not compressed in this way, or damaged. Its last part was unpacked all the same.
    unpacked += constants.Z_DEFAULT_CHUNK
  }
  return { objects: Buffer.concat(parts).toString('latin1'), unpacked: Math.max(unpacked, stream.bytesWritten) }
}
