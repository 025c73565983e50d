import { expect, test } from 'vitest'
import {
  buildPeopleDirectory,
  getDisplayName,
  getFirstName,
  inicjaly,
  nameOfChosen,
  namesAgree,
  namesAmong,
  personLabel,
  withPeopleNamed,
} from './people'

test('a missing name has a stand-in', () => {
  expect([getDisplayName('  ', 'anna@biuro.pl'), getDisplayName('', '')]).toEqual(['anna', 'Użytkownik KELVO'])
  expect([getFirstName(' Anna Maria Nowak '), getFirstName(' ')]).toEqual(['Anna', 'Doradco'])
  expect([inicjaly('łucja.nowak@biuro.pl'), inicjaly('')]).toEqual(['ŁN', '?'])
})

// Word order and extra words do not matter, but each word of the shorter name must occur in the
// other: "Jan" is missing from "Anna Nowak", so a common surname is not enough.
test.each([
  ['Anna Maria Nowak', 'nowak anna', true],
  ['Anna Nowak', 'Jan Nowak', false],
  ['Νίκος Δημητρίου', 'ΔΗΜΗΤΡΊΟΥ Νίκος', true],
  ['Иван Стоянов', 'Мария Стоянова', false],
  ['Гнатюк Олена', 'Olena Hnatiuk', true],
  ['Гнатюк Олена', 'GNATYUK OLENA', true],
  ['Щербак Юрій', 'Yurii Shcherbak', true],
  ['Дем’яненко Ольга', 'Olha Demianenko', true],
  ["Дем'яненко Ольга", 'Демʼяненко Ольга', true],
  ["Patrick O'Neill", 'O`Neill Patrick', true],
  ['Иванов Георги', 'Georgi Ivanov', true],
  ["Mary O'Neill", 'ONEILL MARY', true],
  ['Jürgen Weiß', 'WEISS JUERGEN', true],
  ['Jürgen Weiß', 'Jurgen Weiss', true],
  ['Michael Nowak', 'Michał Nowak', false],
  ['Ayşe Yıldız', 'AYSE YILDIZ', true],
])('%s and %s may be one person: %s', (one, other, agree) => {
  expect(namesAgree(one, other)).toBe(agree)
})

test('only namesakes bear their e-mail', () => {
  const people = ['jan@biuro.pl', 'j.nowak@biuro.pl'].map((email) => ({ name: 'Jan Nowak', email }))
  const others = [{ name: 'Anna Lis', email: 'anna@biuro.pl' }, { email: 'ola@biuro.pl' }]
  const all = [...people, ...others]
  const names = ['Jan Nowak (jan@biuro.pl)', 'Jan Nowak (j.nowak@biuro.pl)', 'Anna Lis', 'ola@biuro.pl']
  expect(all.map(namesAmong(all))).toEqual(names)
  expect([nameOfChosen('J.Nowak@biuro.pl', all), nameOfChosen('anna@biuro.pl', all)]).toEqual([names[1], names[2]])
})

/**
 * The first name is an e-mail and is passed over, so the boss fields of the same record supply
 * "Jan Nowak", trimmed. The later "Ktoś inny" cannot replace it, and the null record and the
 * undefined list add nothing.
 */
const directory = buildPeopleDirectory(
  [null, { email: 'szef@biuro.pl', name: 'szef@biuro.pl', bossEmail: ' Szef@biuro.pl', bossName: 'Jan Nowak ' }],
  undefined,
  [{ agentEmail: 'szef@biuro.pl', agentName: 'Ktoś inny' }],
)

// Parts made of digits alone are dropped, as "2024" is, unless nothing else remains, as with
// "12345". An empty mailbox gives the dash.
test.each([
  ['SZEF@biuro.pl', 'Jan Nowak'],
  ['anna.maria_kowal-ska2@biuro.pl', 'Anna Maria Kowal Ska2'],
  ['biuro.2024@biuro.pl', 'Biuro'],
  ['12345@biuro.pl', '12345'],
  ['SYSTEM', 'System'],
  ['@biuro.pl', '—'],
  ['', '—'],
])('"%s" is labelled %s', (email, label) => {
  expect(personLabel(email, directory)).toBe(label)
})

test('a stored text names the colleagues whose e-mails it holds, and leaves other addresses', () => {
  const directory = buildPeopleDirectory([{ email: 'anna@biuro.pl', name: 'Anna Lis' }])
  // The brackets are not part of the address that is looked up, so they survive around the name.
  const text = 'Odnowiona (Anna@biuro.pl)\nPotwierdził jan@klient.pl'
  expect(withPeopleNamed(text, directory)).toBe('Odnowiona (Anna Lis)\nPotwierdził jan@klient.pl')
})
