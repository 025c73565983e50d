import { expect, test } from 'vitest'
import { readFirstSheet, writeWorkbook } from '@/platform/spreadsheet'
import { importedLead } from './importedLead'
import { importTemplateText, namedRows } from './importTemplate'
import { readRow } from './readRow'

const importer = { uid: 'u', email: 'Agent@kelvo.example', orgId: 'biuro' }
const rowOf = (cells: Record<number, string>) =>
  namedRows([Array.from({ length: 22 }, (_, place) => cells[place + 1])])[0]
const leadOf = (cells: Record<number, string>) => importedLead(readRow(rowOf(cells)).row, importer)

test('the template reads back as one client', async () => {
  const [header, ...rows] = await readFirstSheet(new Blob([importTemplateText()]))
  expect(header).toHaveLength(22)
  expect(namedRows(rows).map((row) => importedLead(row, importer))).toMatchObject([
    { name: 'Jan Kowalski', birthdate: '1985-05-20', source: 'Import (Excel)', agentEmail: 'agent@kelvo.example' },
  ])
})

test.each([
  ['UTF-8', new Blob(['a;b;c\nŻółć;+48601234567;0123\n'])],
  ['the Polish code page', new Blob([Buffer.from('a;b;c\r\n\xaf\xf3\xb3\xe6;+48601234567;0123', 'latin1')])],
  ['a workbook', await writeWorkbook([{ name: 'A', rows: [['a'], ['Żółć', '+48601234567', '0123']] }])],
])('cells in %s stay as they were typed', async (_, file) => {
  expect((await readFirstSheet(file))[1]).toEqual(['Żółć', '+48601234567', '0123'])
})

test("a header's semicolons part the cells, however many commas the notes have", async () => {
  const notes = 'syn, córka, kot, pies, dom, garaż, działka'
  const sheet = await readFirstSheet(new Blob([`Nazwa;Notatka\nEwa;${notes}\nJan;${notes}`]))
  expect(sheet).toEqual([
    ['Nazwa', 'Notatka'],
    ['Ewa', notes],
    ['Jan', notes],
  ])
})

test('a long number comes whole out of a workbook', async () => {
  const file = await writeWorkbook([{ name: 'A', rows: [['Telefon'], [48501469768123]] }])
  expect((await readFirstSheet(file))[1]).toEqual(['48501469768123'])
})

test.each([
  [{ 19: '09.01.2027', 20: '8/1/2028', 21: '1.234,50 zł' }, ['2027-01-09', '2028-01-08', '1234.50'], []],
  [{ 19: '2027-01-09', 20: 'bezterminowo', 21: '12.500' }, ['2027-01-09', '', '12500'], ['bezterminowo']],
  [{ 19: '31.02.2027', 21: 'do ustalenia' }, ['', '', ''], ['31.02.2027', 'do ustalenia']],
])('the cells %j are read as %j, and %j as nothing', (cells, [startDate, endDate, premium], unread) => {
  const read = readRow(rowOf(cells))
  expect(read).toMatchObject({ row: { startDate, endDate, premium }, unread, hasCutNumber: false })
})

test.each(['4,85E+10', '4.85015e+13', '5E+08'])('the phone number %s has lost its digits', (phone) => {
  expect(readRow(rowOf({ 3: phone })).hasCutNumber).toBe(true)
})

test.each([
  [{ 2: '526 000 12 46' }, { nip: '5260001246', clientType: 'Instytucja', status: 'Nowy' }],
  [
    { 2: '526000124', 3: '601 234 567.0' },
    { clientType: 'Osoba', phone: '601234567' },
  ],
  [
    { 7: 'Kontakt', 11: '250', 16: 'Warta' },
    { status: 'Polisa sprzedana', policyType: 'Warta', amount: '250' },
  ],
  [
    { 11: '250', 16: 'Warta', 17: 'Dom', 21: '1 200,50' },
    { policyType: 'Warta - Dom', amount: '1200.50' },
  ],
  [
    { 16: 'Warta', 22: 'Anna (żona); Piotr ; ;' },
    {
      activePolicy: {
        members: [
          { name: 'Anna', relation: 'żona' },
          { name: 'Piotr', relation: '' },
        ],
      },
    },
  ],
])('the cells %j give %j', (cells, fields) => {
  expect(leadOf({ 1: 'Ewa', ...cells })).toMatchObject(fields)
})
