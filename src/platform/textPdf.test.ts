/*
 * Checks the wrapping with a limit of six characters, where a longer word is cut into pieces, and
 * then a whole PDF by loading it again and counting its pages.
 */
import { readFile } from 'node:fs/promises'
import { PDFDocument } from '@cantoo/pdf-lib'
import { beforeEach, expect, test, vi } from 'vitest'
import { wrapText, writeTextPdf } from './textPdf'

test.each([
  ['ala ma kota', ['ala ma', 'kota']],
  ['ala i kot', ['ala i', 'kot']],
  ['nieprzerwanie', ['nieprz', 'erwani', 'e']],
  ['a\tb\r\nc', ['a b', 'c']],
])('%j is wrapped without losing a letter', (text, lines) => {
  expect(wrapText(text, (line) => line.length <= 6)).toEqual(lines)
})

beforeEach(() => {
  // Serves fetched paths from disk, relative to the working directory, so the tests must run from
  // the folder that holds them.
  vi.stubGlobal('fetch', async (url: string) => new Response(await readFile(`.${url}`)))
})

test('a long text runs over pages, whatever characters it holds', async () => {
  const file = await writeTextPdf(Array.from({ length: 200 }, () => ({ text: 'Żółć 📞 \u0007\u007f', size: 9 })))
  expect((await PDFDocument.load(await file.arrayBuffer())).getPageCount()).toBe(5)
})
