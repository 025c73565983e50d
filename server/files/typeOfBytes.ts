export const unknownType = 'application/octet-stream'

/** How each kind of file begins, read as Latin-1. */
const signatures: [type: string, start: string, at?: number][] = [
  ['application/pdf', '%PDF-'],
  ['image/jpeg', '\xff\xd8\xff'],
  ['image/png', '\x89PNG\r\n\x1a\n'],
  ['image/gif', 'GIF8'],
  ['image/webp', 'WEBP', 8],
  ['image/avif', 'ftypavif', 4],
  ['image/heic', 'ftypheic', 4],
  ['image/heic', 'ftypmif1', 4],
  ['audio/mp4', 'ftypM4A', 4],
  ['audio/mp4', 'ftypiso5', 4],
  ['audio/mp4', 'ftypmp42', 4],
  ['audio/webm', '\x1aE\xdf\xa3'],
  ['audio/ogg', 'OggS'],
  ['audio/wav', 'WAVE', 8],
  ['audio/mpeg', 'ID3'],
  ['audio/aac', '\xff\xf1'],
  ['application/msword', '\xd0\xcf\x11\xe0'],
]

const docxType = 'application/vnd.openxmlformats-officedocument.wordprocessingml.document'

/** The media type that the bytes themselves show. Anything that could run (HTML, SVG) stays unknown. */
export function typeOfBytes(bytes: Buffer): string {
  const head = bytes.toString('latin1', 0, 16)
  if (head.startsWith('PK\x03\x04') && bytes.includes('word/document.xml')) return docxType
  return signatures.find(([, start, at]) => head.startsWith(start, at))?.[0] ?? unknownType
}
