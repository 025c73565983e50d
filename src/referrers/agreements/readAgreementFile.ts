// An office's own agreement, read in the browser: nothing is sent until the text is saved.
import { rozszerzeniePliku } from '@/core/limits/fileRules'
import { dopiszZalacznik, maksDlugoscUmowy } from '@/core/referrers/referrerAgreement'
import { translate, type TextValues } from '@/core/texts/text'
import { UserError } from '@/core/texts/userError'
import { explainMissingCode } from '@/platform/missingCode'

/**
 * 5,242,880 bytes; a file of exactly this size still passes.
 */
export const maksRozmiarPlikuUmowy = 5 * 1024 * 1024
/**
 * Counted in characters after tidying, so padding with blanks does not help a file through.
 */
const shortestAgreement = 200
const mostPages = 40

const messages = {
  brakPliku: 'polecajacy.plikBlad.brakPliku',
  zaDuzy: 'polecajacy.plikBlad.zaDuzy',
  skan: 'polecajacy.plikBlad.skan',
  staryDoc: 'polecajacy.plikBlad.staryDoc',
  format: 'polecajacy.plikBlad.format',
  malo: 'polecajacy.plikBlad.malo',
  zaDluga: 'polecajacy.plikBlad.zaDluga',
  uszkodzony: 'polecajacy.plikBlad.uszkodzony',
}

/**
 * Builds the error instead of throwing it, so the callers write throw themselves and the type
 * checker sees that the path ends there.
 */
const bladPlikuUmowy = (code: keyof typeof messages, values?: TextValues) =>
  new UserError(translate(messages[code], values))

/** Ordinary blanks and line ends, and at most one blank line. */
export function normalizujTekstUmowy(text: string): string {
  // The order matters. Line ends are unified first, and blanks before them go before newlines are
  // counted: 'a \n \n \nb' becomes 'a\n\n\nb' and then 'a\n\nb'.
  return text
    .replace(/\r\n?/g, '\n')
    .replace(/[\u00A0\u2007\u202F]/g, ' ')
    .replace(/\u200B|\u200C|\u200D|\uFEFF/g, '')
    .replace(/[ \t]+\n/g, '\n')
    .replace(/[ \t]{2,}/g, ' ')
    .replace(/\n{3,}/g, '\n\n')
    .trim()
}

async function textOfPdf(file: File): Promise<string> {
  const { openPdf } = await import('@/platform/pdfText').catch(explainMissingCode)
  const pdf = await openPdf(file)
  try {
    let text = ''
    // Pages are numbered from 1 and those past the fortieth are left out without an error. The
    // blank line keeps the end of one page apart from the start of the next.
    for (let page = 1; page <= Math.min(pdf.pageCount, mostPages); page++) text += `${await pdf.linesOf(page)}\n\n`
    return text
  } finally {
    // Runs also when a page fails to read, so the opened document is released either way.
    await pdf.close()
  }
}

async function textOfDocx(file: File): Promise<string> {
  const { default: mammoth } = await import('mammoth').catch(explainMissingCode)
  try {
    // A failure in here is logged and shown as a damaged file; a failure to load the library stays
    // outside the try and keeps its own explanation.
    return (await mammoth.extractRawText({ arrayBuffer: await file.arrayBuffer() })).value
  } catch (error) {
    console.warn('[Polecający] plik umowy:', error)
    throw bladPlikuUmowy('uszkodzony')
  }
}

async function textOf(file: File, format: string): Promise<string> {
  // The type reported by the browser comes before the refusals below, so an .rtf marked as
  // text/plain is read as plain text.
  if (format === 'txt' || format === 'md' || file.type === 'text/plain') return file.text()
  if (format === 'docx') return textOfDocx(file)
  if (format === 'doc') throw bladPlikuUmowy('staryDoc')
  if (format !== 'pdf') throw bladPlikuUmowy('format')
  const text = await textOfPdf(file)
  // A PDF with pages but hardly any text gets the message about a scan, ahead of the general one
  // about too little text.
  if (normalizujTekstUmowy(text).length < shortestAgreement) throw bladPlikuUmowy('skan')
  return text
}

/** Whatever is wrong with the file is an error with the sentence to show. */
export async function wczytajUmoweZPliku(
  file: File | undefined,
): Promise<{ tekst: string; format: string; dopisano: boolean }> {
  if (!file) throw bladPlikuUmowy('brakPliku')
  if (file.size > maksRozmiarPlikuUmowy) throw bladPlikuUmowy('zaDuzy')
  const format = rozszerzeniePliku(file.name)
  const text = normalizujTekstUmowy(await textOf(file, format))
  if (text.length < shortestAgreement) throw bladPlikuUmowy('malo')
  const { tekst, dopisano } = dopiszZalacznik(text)
  // Measured after dopiszZalacznik, since the attachment counts too: 19,900 characters without
  // placeholders grow past 20,000 and are refused.
  if (tekst.length > maksDlugoscUmowy) throw bladPlikuUmowy('zaDluga', { n: tekst.length, limit: maksDlugoscUmowy })
  return { tekst, format, dopisano }
}
