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
  expect(pdfRunsCode(await pdf(compressed))).toBe(false)
  expect(pdfRunsCode(await pdf(compressed, 'app.alert(1)'))).toBe(true)
})

test('a script is found under a name in hexadecimal letters', async () => {
  const disguised = (await pdf(false, 'app.alert(1)')).toString('latin1').replaceAll('/JavaScript', '/J#61vaScript')
  expect(pdfRunsCode(Buffer.from(disguised, 'latin1'))).toBe(true)
})
