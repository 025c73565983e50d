/*
 * Checks which files are accepted or refused, with the sentence shown for each refusal, and how
 * text from pages and editors is tidied.
 */
import { expect, test } from 'vitest'
import { textInLines } from '@/core/texts/pageText'
import { maksRozmiarPlikuUmowy, normalizujTekstUmowy, wczytajUmoweZPliku } from './readAgreementFile'

const file = (name: string, content: BlobPart, type = '') => new File([content], name, { type })
/**
 * These 36 characters are padded to 200 below. With both placeholders present nothing is appended,
 * so the length stays 200 and the flag is false.
 */
const places = '{polecajacy} {wynagrodzenie_zdanie} '
/**
 * Folds success and refusal into one string, so a single table can cover both.
 */
const reading = (given: File | undefined) =>
  wczytajUmoweZPliku(given).then(
    ({ tekst, format, dopisano }) => `${format} ${tekst.length} ${dopisano}`,
    (error: Error) => error.message,
  )

test.each([
  [undefined, 'Nie wybrano pliku.'],
  [file('u.txt', 'a'.repeat(199)), 'W pliku jest za mało tekstu'],
  [file('u.txt', places.padEnd(200, 'a')), 'txt 200 false'],
  [file('u.rtf', places.padEnd(200, 'a'), 'text/plain'), 'rtf 200 false'],
  [file('u.rtf', 'a'.repeat(300)), 'Obsługujemy pliki Word'],
  [file('UMOWA.DOC', 'a'.repeat(300)), 'Stary format Word'],
  [file('u.txt', new Uint8Array(maksRozmiarPlikuUmowy + 1)), 'Plik jest za duży'],
  [file('u.txt', 'a'.repeat(19_900)), 'Umowa jest za długa (20'],
])('a chosen file %# is read or refused with its reason', async (given, outcome) => {
  expect(await reading(given)).toContain(outcome)
})

test('pages and editors leave one kind of blank and line end', () => {
  expect(normalizujTekstUmowy('\uFEFFa\u00A0 b \r\n\r\n\r\n\r\nc\rd ')).toBe('a b\n\nc\nd')
  // The last number of transform is the height on the page: 700 and 701 count as one line, 680
  // starts another.
  const item = (str: string, height: number, hasEOL = false) => ({ str, hasEOL, transform: [0, 0, 0, 0, 0, height] })
  expect(textInLines([item('Umo', 700), item('wa', 701), item('Strony', 680, true), item('§ 1', 660)])).toBe(
    'Umowa\nStrony\n§ 1',
  )
})
