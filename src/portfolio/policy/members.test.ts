import { expect, test } from 'vitest'
import { isoToDisplayDate, maskBirthdateTyping } from './birthdates'
import { membersOfCsv, membersTemplate, parseMemberList } from './memberLists'

const base = 'Podstawowy'

test.each([
  ['Ewa Lis;15.06.1985;VIP', [['Ewa Lis', 'VIP', '1985-06-15', '']]],
  ['"Ewa Lis"\tPakiet 2\tNNW\tA', [['Ewa Lis', 'Pakiet 2', '', 'NNW, A']]],
  [
    'Imię;Data\n\nEwa Lis;15061985\r\nJan Kos;1980-01-02',
    [
      ['Ewa Lis', base, '1985-06-15', ''],
      ['Jan Kos', base, '1980-01-02', ''],
    ],
  ],
  [
    'Ewa Lis\nJan Kos',
    [
      ['Ewa Lis', base, '', ''],
      ['Jan Kos', base, '', ''],
    ],
  ],
  [' ;;\n', []],
])('a pasted %j is read', (text, people) => {
  const read = parseMemberList(text, base).map(({ name, relation, birthdate, notes }) => [
    name,
    relation,
    birthdate,
    notes,
  ])
  expect(read).toEqual(people)
})

test('the template reads back as its sample person, pasted and as a file', () => {
  const sample = [expect.objectContaining({ relation: 'Rozszerzony VIP', birthdate: '1985-06-15', isMain: false })]
  expect(parseMemberList(membersTemplate, base)).toEqual(sample)
  expect(membersOfCsv(membersTemplate, base)).toEqual(sample)
})

test('in a file only semicolons part the columns, and an empty package is the basic one', () => {
  const people = membersOfCsv('nagłówek\r\nEwa Lis;;maj 1985;"x"\r\nJan Kos\tVIP\r\n;VIP', base)
  expect(people).toMatchObject([
    { name: 'Ewa Lis', relation: base, birthdate: 'maj1985', notes: 'x' },
    { name: 'Jan Kos\tVIP' },
  ])
})

test.each([
  ['1', '1'],
  ['150', '15.0'],
  ['15061985', '15.06.1985'],
  ['15.6', '15.6'],
  ['15-06-', '15-06-'],
  ['1985-06-15', '15.06.1985'],
])('typing %s shows %s', (typed, shown) => {
  expect(isoToDisplayDate(maskBirthdateTyping(typed))).toBe(shown)
})
