import { expect, test } from 'vitest'
import { type PdfItem, pagesWithText, textInLines, textsOfPages } from './pageText'

const item = (str: string, left: number, height: number, size = 10): PdfItem => ({
  str,
  transform: [0, 0, 0, 0, left, height],
  height: size,
  width: str.length * 5,
})

test.each<[string, PdfItem[][], string[]]>([
  ['at a line’s end', [[item('udar uda-', 0, 700), item('ru mózgu', 0, 688)]], ['udar udaru mózgu']],
  [
    'in the next column, after a footnote',
    [[item('dziewięćdzie-', 0, 100), item('1) w rozumieniu', 0, 50, 6), item('sięciu dni', 300, 700)]],
    ['dziewięćdziesięciu 1) w rozumieniu dni'],
  ],
  [
    'on the next page, below its heading',
    [
      [item('ubez-', 0, 100), item('12', 0, 20)],
      [item('OWU Życie', 0, 800), item('pieczenie trwa', 0, 700)],
    ],
    ['ubezpieczenie 12', 'OWU Życie trwa'],
  ],
  [
    'in the cell of a table',
    [[item('Apendekto-', 0, 700), item('procent su-', 300, 700), item('mia', 0, 688), item('my', 300, 688)]],
    ['Apendektomia procent sumy'],
  ],
  ['twice', [[item('odpo-', 0, 700), item('wiedzial-', 0, 688), item('ność.', 0, 676)]], ['odpowiedzialność.']],
  ['by a soft hyphen', [[item('uda\u00AD', 0, 700), item('ru', 0, 688)]], ['udaru']],
  [
    'but a dash stays, and so does a hyphen before another word',
    [[item('suma -', 0, 700), item('do 12-', 0, 688), item('krotności OWU-', 0, 676), item('Życie', 0, 664)]],
    ['suma - do 12- krotności OWU- Życie'],
  ],
])('a word that goes on %s is whole', (_where, pages, texts) => expect(textsOfPages(pages)).toEqual(texts))

test('a page with no more than its number holds no text', () => {
  expect(pagesWithText([[item('Strona 1', 0, 0)], [item('Ochrona zaczyna się jutro.', 0, 0)]])).toEqual([
    { pageNumber: 2, content: 'Ochrona zaczyna się jutro.' },
  ])
  expect(textInLines([item('Umo', 0, 700), item('wa', 15, 701), item('Strony', 0, 680)])).toBe('Umowa\nStrony')
})
