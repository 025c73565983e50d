import { stopIfRefused } from '@/platform/aiRefusal'
import { callFunction } from '@/platform/callFunction'
import { canvasToJpegBase64, drawScaled } from '@/platform/images'
import { openPdf, type PdfReader } from '@/platform/pdfText'

const mostTextPages = 15
const mostScannedPages = 4
/** A page with less text than this bears only a stamp or a page number on a scan. */
const shortestPageText = 250
const scanWidth = 1600

type NamedFile = Pick<File, 'name' | 'type'>

function isPdfFile({ name, type }: NamedFile): boolean {
  return /pdf/i.test(type) || /\.pdf$/i.test(name)
}

function isImageFile({ name, type }: NamedFile): boolean {
  return type.startsWith('image/') || /\.(jpe?g|png|webp|hei[cf])$/i.test(name)
}

export function isPdfOrImage(file: NamedFile): boolean {
  return isPdfFile(file) || isImageFile(file)
}

/** The text of a PDF or a photo. `onScan` is told when there is none and the pages have to be recognised. */
export async function extractDocumentText(file: File, onScan: () => void): Promise<string> {
  if (!isPdfFile(file)) {
    onScan()
    const { canvas } = await drawScaled(file, { maxWidth: scanWidth })
    return recogniseText([canvasToJpegBase64(canvas)])
  }
  const pdf = await openPdf(file)
  try {
    const texts = await pagesOf(pdf, mostTextPages, (page) => pdf.textOf(page))
    if (texts.some((text) => text.trim().length >= shortestPageText)) return texts.join('\n').trim()
    onScan()
    return await recogniseText(await pagesOf(pdf, mostScannedPages, (page) => pdf.pictureOf(page, scanWidth)))
  } finally {
    void pdf.close()
  }
}

/** One page after the other: drawn together they could take more memory than a phone has. */
async function pagesOf(pdf: PdfReader, most: number, read: (page: number) => Promise<string>): Promise<string[]> {
  const pages: string[] = []
  for (let page = 1; page <= Math.min(pdf.pageCount, most); page++) pages.push(await read(page))
  return pages
}

async function recogniseText(jpegs: string[]): Promise<string> {
  const images = jpegs.map((data) => ({ mime: 'image/jpeg', data }))
  const reply = await callFunction<{ text: string }>('readKelvoDocumentText', { images })
  stopIfRefused(reply)
  if (!reply.ok) throw new Error(reply.answer.error ?? String(reply.status))
  return reply.answer.text?.trim() ?? ''
}
