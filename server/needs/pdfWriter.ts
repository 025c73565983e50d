// Documents for clients. They are noted here and set in a thread of their own, since long texts take long.
import { runApart } from '../apart/runApart'
import type { PdfInfo, PdfParts, PdfStep } from './writePdf'

export interface PdfWriter extends PdfParts {
  finish(footer: string): Promise<Buffer>
}

export function pdfWriter(info: PdfInfo): PdfWriter {
  const steps: PdfStep[] = []
  const noted =
    (part: keyof PdfParts) =>
    (...given: unknown[]) =>
      void steps.push([part, given])
  return {
    logo: noted('logo'),
    title: noted('title'),
    heading: noted('heading'),
    paragraph: noted('paragraph'),
    facts: noted('facts'),
    list: noted('list'),
    signatures: noted('signatures'),
    finish: (footer) => runApart('writePdf', info, steps, footer),
  }
}
