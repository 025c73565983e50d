import { strFromU8, unzipSync } from 'fflate'

const mostInflated = 16 * 1024 * 1024
const textPart = 'word/document.xml'

const entities: Record<string, string> = { lt: '<', gt: '>', quot: '"', apos: "'", amp: '&' }

/** The plain text of a DOCX, up to a length. */
export function wordText(bytes: Buffer, longest: number): string {
  let isFound = false
  const parts = unzipSync(bytes, {
    // Its list of contents may name one part a thousand times.
    filter({ name, originalSize }) {
      if (isFound || name !== textPart) return false
      isFound = true
      return originalSize < mostInflated
    },
  })
  return strFromU8(parts[textPart] ?? new Uint8Array())
    .replace(/<\/w:p>|<w:br\b[^<>]*>/g, '\n')
    .replace(/<w:tab\b[^<>]*>/g, '\t')
    .replace(/<[^<>]*>/g, '')
    .replace(/&(lt|gt|quot|apos|amp);/g, (_, name: string) => entities[name])
    .slice(0, longest)
}
