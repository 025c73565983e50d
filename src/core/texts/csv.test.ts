import { expect, test } from 'vitest'
import { csvCell, csvText } from './csv'

test.each([
  ['=SUM(A1)', `"'=SUM(A1)"`],
  ['+1+cmd|calc', `"'+1+cmd|calc"`],
  ['@anna', `"'@anna"`],
  ['+48 601-234-567', '"+48 601-234-567"'],
  ['-12,5', '"-12,5"'],
  ['Firma "A;B"', '"Firma ""A;B"""'],
  [null, '""'],
])('%j is written %s', (value, cell) => {
  expect(csvCell(value)).toBe(cell)
})

test('rows are written for a spreadsheet unless asked otherwise', () => {
  const rows = [
    ['a', 1],
    ['b', -2],
  ]
  expect(csvText(rows)).toBe('\uFEFF"a";"1"\r\n"b";"-2"')
  expect(csvText(rows, { byteOrderMark: false, lineEnd: '\n', endLastLine: true })).toBe('"a";"1"\n"b";"-2"\n')
})
