// Documents as an insurer might send them.
import { PDFDocument, PDFString, StandardFonts } from '@cantoo/pdf-lib'

const lines = [
  'WARTA S.A. - POLISA UBEZPIECZENIA KOMUNIKACYJNEGO NR 77/2026',
  'Ubezpieczony: Jan Kos. Okres ochrony: 2026-03-01 - 2027-02-28.',
  'Przedmiot ubezpieczenia: Skoda Octavia, nr rejestracyjny PO 12345.',
  'Zakres: OC - suma gwarancyjna ustawowa, AC - 60000 PLN, Assistance Europa.',
  'Skladka roczna: 1850 PLN, platna jednorazowo przelewem na konto towarzystwa.',
]

async function withText(): Promise<PDFDocument> {
  const pdf = await PDFDocument.create()
  const page = pdf.addPage()
  const font = pdf.embedStandardFont(StandardFonts.Helvetica)
  lines.forEach((line, place) => page.drawText(line, { font, size: 11, x: 40, y: 760 - place * 20 }))
  return pdf
}

export async function textPdf(): Promise<Buffer> {
  return Buffer.from(await (await withText()).save())
}

/** Pages that are pictures, as a scanner makes them. */
export async function scannedPdf(pages: number): Promise<Buffer> {
  const pdf = await PDFDocument.create()
  for (let page = 0; page < pages; page++) pdf.addPage().drawRectangle({ x: 40, y: 40, width: 400, height: 600 })
  return Buffer.from(await pdf.save())
}

/** It asks for a password, which nobody knows. */
export async function lockedPdf(): Promise<Buffer> {
  const pdf = await withText()
  const noise = PDFString.of('x'.repeat(32))
  pdf.context.trailerInfo.Encrypt = pdf.context.obj({ Filter: 'Standard', V: 1, R: 2, O: noise, U: noise, P: -4 })
  pdf.context.trailerInfo.ID = pdf.context.obj([noise, noise])
  return Buffer.from(await pdf.save({ useObjectStreams: false }))
}
