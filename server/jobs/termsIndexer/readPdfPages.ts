/*
 * Turns the bytes of a PDF into page texts: pdf.js hands out the text items page by page, and
 * pagesWithText works on them once all pages are gathered.
 */
import { pagesWithText, type PdfItem } from '@/core/texts/pageText'
import type { StronaPlikuOwu } from '@/core/records/terms'

/** The pages that hold text. Fails on what is no PDF. */
export async function readPdfPages(bytes: Buffer): Promise<StronaPlikuOwu[]> {
  const { getDocument } = await import('pdfjs-dist/legacy/build/pdf.mjs')
  const opening = getDocument({
    data: new Uint8Array(bytes),
    isEvalSupported: false,
    useSystemFonts: true,
    verbosity: 0,
  })
  try {
    const pdf = await opening.promise
    const pages: PdfItem[][] = []
    for (let pageNumber = 1; pageNumber <= pdf.numPages; pageNumber++) {
      const page = await pdf.getPage(pageNumber)
      const { items } = await page.getTextContent()
      // Marked-content entries have no str and are dropped.
      pages.push(items.filter((item) => 'str' in item))
      page.cleanup()
    }
    return pagesWithText(pages)
  } finally {
    // Needed also when opening fails or a page cannot be read.
    await opening.destroy()
  }
}
