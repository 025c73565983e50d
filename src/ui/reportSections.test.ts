import { expect, test } from 'vitest'
import { readInlineMarks, readReportLine, sectionColor, shortLinkLabel, splitReportSections } from './reportSections'

test('a heading of one or two hash signs opens a section, and neither blank lead-in nor a rule makes one', () => {
  expect(splitReportSections('\n---\n \n# Kim jest \r\n### Praca\n##\n## Pusta')).toEqual([
    { title: 'Kim jest', lines: ['### Praca', '##'] },
    { title: 'Pusta', lines: [] },
  ])
  expect(splitReportSections('Wstęp')).toEqual([{ title: null, lines: ['Wstęp'] }])
})

test('the earlier emoji of the table gives the colour', () => {
  expect(sectionColor('⚠️ Ryzyko 👤')).toBe('blue')
})

test.each([
  ['  ', null],
  ['### Praca', { kind: 'subhead', text: 'Praca' }],
  ['###Praca', { kind: 'paragraph', text: '###Praca' }],
  ['>  cytat', { kind: 'quote', text: 'cytat' }],
  [' • **A:** b', { kind: 'bullet', text: '**A:** b' }],
  ['**Wiek:** 40', { kind: 'fact', label: 'Wiek', text: '40' }],
  ['**Wiek**', { kind: 'fact', label: 'Wiek', text: '' }],
])('the line %j', (line, read) => {
  expect(readReportLine(line)).toEqual(read)
})

test('only web addresses become links, and marks do not nest', () => {
  expect(readInlineMarks('[a](https://a.pl/x) [b](javascript:x) **https://c.pl** (http://www.d.pl/?q=1)')).toEqual([
    { kind: 'link', text: 'a', address: 'https://a.pl/x' },
    { kind: 'plain', text: ' [b](javascript:x) ' },
    { kind: 'bold', text: 'https://c.pl' },
    { kind: 'plain', text: ' (' },
    { kind: 'link', text: 'd.pl', address: 'http://www.d.pl/?q=1' },
    { kind: 'plain', text: ')' },
  ])
  expect(readInlineMarks('2 * 3 * 4 *(parafraza)*').at(-1)).toEqual({ kind: 'italic', text: '(parafraza)' })
})

test('long paths and long texts are cut', () => {
  expect(shortLinkLabel(`https://a.pl/${'x'.repeat(30)}`)).toBe(`a.pl/${'x'.repeat(24)}…`)
  expect(shortLinkLabel('y'.repeat(50))).toBe(`${'y'.repeat(40)}…`)
})

test('a report of nothing but open brackets does not hold up the page that shows it', () => {
  expect(readInlineMarks('['.repeat(300_000))).toHaveLength(1)
})
