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
  for (const { index } of text.matchAll(objectStream)) {
    streamStart.lastIndex = index
    if (!streamStart.test(text)) break
    const objects = inflated(bytes.subarray(streamStart.lastIndex), left)
    // What swells without end is no document.
    if (objects === null || objects.search(running) >= 0) return true
    left -= Math.max(objects.length, leastCounted)
    if (left <= 0) return true
  }
  return false
}

/** Null when it would take more than `most` bytes; empty when it is not compressed in this way. */
function inflated(bytes: Buffer, most: number): string | null {
  try {
    return inflateSync(bytes, { maxOutputLength: most }).toString('latin1')
  } catch (error) {
    return (error as { code?: string }).code === 'ERR_BUFFER_TOO_LARGE' ? null : ''
  }
}
