import { expect, test } from 'vitest'
import { readFirstSheet, writeWorkbook } from '@/platform/spreadsheet'
import { addCatalogue, switchLanguage } from '@/core/text'
import type { LanguageCode } from '@/core/languages'
import type { LoadedLead } from '@/core/records/lead'
import { findColumns } from './findColumns'
import { importedLead, importedPolicy } from './importedLead'
import { importTemplateText } from './importTemplate'
import { joinRows } from './joinRows'
import { readRow } from './readRow'

const importer = { uid: 'u', email: 'Agent@kelvo.example', orgId: 'biuro' }

/** The cells of a row under their headings. */
function cellsOf(cells: Record<string, string>) {
  return findColumns([Object.keys(cells)])!.cellsOf(Object.values(cells))
}

function leadOf(cells: Record<string, string>) {
  const { row } = readRow(cellsOf(cells))
  const policy = importedPolicy(row, importer)
  return importedLead(row, policy ? [policy] : [], importer)
}

const leadCards = import.meta.glob<Record<string, string>>('../../../catalogues/*/leadCard.json', {
  import: 'default',
  eager: true,
})

test.each(Object.entries(leadCards))('the template made with %s reads back as one client', async (path, texts) => {
  const language = path.split('/').at(-2) as LanguageCode
  addCatalogue(language, { './leadCard.json': texts })
  switchLanguage(language)
  const [header, row] = await readFirstSheet(new Blob([importTemplateText()]))
  switchLanguage('pl')
  const columns = findColumns([header])
  expect([header.length, columns?.unknown]).toEqual([22, []])
  expect(importedLead(columns!.cellsOf(row), [], importer)).toMatchObject({
    ...{ name: 'Jan Kowalski', phone: '600100200', birthdate: '1985-05-20', needs: 'Ubezpieczenie na życie' },
    ...{ amount: '250', source: 'Import (Excel)', agentEmail: 'agent@kelvo.example' },
  })
})

test('titles above the headings are passed over, unknown headings named, and without names there are no columns', () => {
  const sheet = [['Raport z 5.01.2026'], [], ['Lp.', 'Ubezpieczający', 'Nr polisy', 'Kod OWU'], ['1', 'Ewa', '7', 'X']]
  expect(findColumns(sheet)).toMatchObject({ headerRows: 3, unknown: ['Kod OWU'] })
  expect(
    findColumns([
      ['Ewa Kos', '600100200'],
      ['Jan Kos', '600100201'],
    ]),
  ).toBeNull()
  expect(
    findColumns([
      ['Telefon', 'E-mail'],
      ['600100200', ''],
    ]),
  ).toBeNull()
})

test.each([
  ['the same phone', { phone: '+48 600 100 200' }, { phone: '600100200' }, 1],
  ['the same birth date', { birthdate: '5.01.1980' }, { birthdate: '1980-01-05', phone: '600100200' }, 1],
  ['only the name', { phone: '600100200' }, { phone: '600100201' }, 2],
  ['nothing but a name', {}, {}, 2],
])('two rows with %s (%j and %j) are %i', (_, first, second, count) => {
  const rows = [first, second].map((cells, line) => ({
    ...{ line, policy: null },
    row: { ...cellsOf({ Nazwa: line ? 'KOS  EWA' : 'Ewa Kos' }), ...cells },
  }))
  expect(joinRows(rows, [])).toHaveLength(count)
})

test('a known client gets only the policies that he lacks, on whichever of his cards they are', () => {
  const card = (number: string) => ({ name: 'Ewa Kos', phone: '600100200', activePolicy: { id: number, number } })
  const rows = ['AB-1', 'ab 2', 'C3', 'C3'].map((number, line) => {
    const { row } = readRow(cellsOf({ Nazwa: 'Ewa Kos', Telefon: '600 100 200.0', 'Nr polisy': number }))
    return { line, row, policy: importedPolicy(row, importer) }
  })
  const [client, ...others] = joinRows(rows, [card('AB1'), card('AB2')] as LoadedLead[])
  expect([client.policies.map(({ number }) => number), others]).toEqual([['C3'], []])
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
  [['09.01.2027', '8/1/2028', '1.234,50 zł'], ['2027-01-09', '2028-01-08', '1234.50'], []],
  [['2027-01-09', 'bezterminowo', '12.500'], ['2027-01-09', '', '12500'], ['bezterminowo']],
  [
    ['31.02.2027', '', 'do ustalenia'],
    ['', '', ''],
    ['31.02.2027', 'do ustalenia'],
  ],
])('the cells %j are read as %j, and %j as nothing', ([from, to, cost], [startDate, endDate, premium], unread) => {
  const read = readRow(cellsOf({ Klient: 'Ewa', Od: from, Do: to, 'Składka (PLN)': cost }))
  expect(read).toMatchObject({ row: { startDate, endDate, premium }, unread, hasCutNumber: false })
})

test.each(['4,85E+10', '4.85015e+13', '5E+08'])('the phone number %s has lost its digits', (phone) => {
  expect(readRow(cellsOf({ Klient: 'Ewa', Tel: phone })).hasCutNumber).toBe(true)
})

test.each([
  [{ NIP: '526 000 12 46' }, { nip: '5260001246', clientType: 'Instytucja', status: 'Nowy' }],
  [
    { NIP: '526000124', Telefon: '601 234 567.0' },
    { clientType: 'Osoba', phone: '601234567' },
  ],
  [{ PESEL: '2270803628.0' }, { birthdate: '2002-07-08' }],
  [{ Ulica: 'Lipowa 1', Kod: '00-001', Miasto: 'Łódź' }, { address: 'Lipowa 1, 00-001 Łódź' }],
  [
    { Status: 'Kontakt', 'Wartość Składki': '250', Ubezpieczyciel: 'Warta' },
    { status: 'Polisa sprzedana', policyType: 'Warta', amount: '250' },
  ],
  [
    { 'Wartość Składki': '250', Towarzystwo: 'Warta', Produkt: 'Dom', Składka: '1 200,50' },
    { policyType: 'Warta - Dom', amount: '1200.50', activePolicy: { policyCategory: 'property' } },
  ],
  [
    { Produkt: 'Dom', Składka: '900' },
    { status: 'Nowy', needs: 'Dom', amount: '900', premiumType: 'roczna' },
  ],
  [
    { Ubezpieczyciel: 'Warta', Ubezpieczeni: 'Anna (żona); Piotr ; ;' },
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
  expect(leadOf({ Klient: 'Ewa', ...cells })).toMatchObject(fields)
})
