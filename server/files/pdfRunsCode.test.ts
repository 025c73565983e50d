import { deflateSync } from 'node:zlib'
import { PDFDocument } from '@cantoo/pdf-lib'
import { expect, test } from 'vitest'
import { pdfRunsCode } from './pdfRunsCode'

async function pdf(useObjectStreams: boolean, script?: string): Promise<Buffer> {
  const document = await PDFDocument.create()
  document.addPage().drawText('Karta informacyjna')
  if (script) document.addJavaScript('main', script)
  return Buffer.from(await document.save({ useObjectStreams }))
}

test.each([true, false])('a script is found, also among compressed objects (%s)', async (compressed) => {
  expect(await pdfRunsCode(await pdf(compressed))).toBe(false)
  expect(await pdfRunsCode(await pdf(compressed, 'app.alert(1)'))).toBe(true)
})

test('a script is found under a name in hexadecimal letters', async () => {
  const disguised = (await pdf(false, 'app.alert(1)')).toString('latin1').replaceAll('/JavaScript', '/J#61vaScript')
  expect(await pdfRunsCode(Buffer.from(disguised, 'latin1'))).toBe(true)
})

test('a damaged stream is read up to its damage, and what unpacks before it fails counts', async () => {
  function damaged(text: string, times = 1): Buffer {
    const whole = deflateSync(Buffer.from(text + 'x'.repeat(1_000_000)))
    const stream = whole.fill(0xff, whole.length - 100)
    const one = Buffer.concat([Buffer.from('<</Type /ObjStm>> stream\n'), stream, Buffer.from('\nendstream\n')])
    return Buffer.concat([Buffer.from('%PDF-1.7\n'), ...Array.from({ length: times }, () => one)])
  }
  expect(await pdfRunsCode(damaged('<</S /Launch>>'))).toBe(true)
  expect(await pdfRunsCode(damaged(''))).toBe(false)
  expect(await pdfRunsCode(damaged('', 500))).toBe(true)
})
