import { expect, test } from 'vitest'
import { appendDictation, mergeDictatedText, normalizeDictation, type TrybDyktowania } from './dictatedText'

test.each([
  ['', 'ala ma kota', 'ala ma kota'],
  ['Ala ma kota ', '  ', 'Ala ma kota '],
  ['Ala ma kota', 'kota', 'Ala ma kota'],
  ['Ala ma kota', 'ala ma kota i psa', 'Ala ma kota i psa'],
  ['Czy ma ubezpieczenie', 'nie', 'Czy ma ubezpieczenie nie'],
  ['Ala', 'Alabama', 'Ala Alabama'],
  ['Dzwonił w sprawie polisy na życie', 'polisy na życie dla żony', 'Dzwonił w sprawie polisy na życie dla żony'],
  ['Ala ma kota', 'ma kota i psa', 'Ala ma kota ma kota i psa'],
])('"%s" and "%s" merge into "%s"', (previous, spoken, merged) => {
  expect(mergeDictatedText(previous, spoken)).toBe(merged)
})

test.each<[TrybDyktowania, string, string]>([
  ['telefon', 'plus 48 123 456 789', '+48 123 456 789'],
  ['telefon', 'sześć zero zero sto dwieście', '600'],
  ['telefon', 'plus 601234567', '601 234 567'],
  ['telefon', 'plus 49 30 1234567', '+49301234567'],
  ['telefon', '48 601 234 567', '48601234567'],
  ['email', 'Jan kropka Nowak małpa platnosci kropka pl.', 'jan.nowak@platnosci.pl'],
  ['email', 'anna podłoga k at firma.at', 'anna_k@firma.at'],
  ['telefon', 'null 664 eins zwei drei 45 67', '06641234567'],
  ['email', 'petra punkt müller at gmx punkt at', 'petra.müller@gmx.at'],
  ['email', 'Siobhan underscore Murphy at mail dot ie', 'siobhan_murphy@mail.ie'],
  ['liczba', '1 500,50', '1500.50'],
  ['liczba', '1.200,50 zł.', '1200.5'],
  ['liczba', '1.250.000', '1250000'],
  ['liczba', '3.5.1', '3.51'],
  ['liczba', 'około dwa zł', '2'],
  ['kod', '31 052 9', '31-052'],
  ['kod', 'trzy jeden zero', '31-0'],
  ['pesel', '850101 123456', '85010112345'],
  ['nip', '123-456-32-18', '1234563218'],
  ['imie', 'łucja  nowy-stary.', 'Łucja Nowy-Stary'],
  ['krotkie', 'ul. długa 5.', 'Ul. długa 5'],
])('%s: "%s" becomes "%s", and stays so when shaped again', (tryb, spoken, value) => {
  expect(normalizeDictation(spoken, tryb)).toBe(value)
  expect(normalizeDictation(value, tryb)).toBe(value)
})

test.each<[string, string, TrybDyktowania, number, string]>([
  ['', 'proszę o ofertę', 'tekst', 0, 'Proszę o ofertę'],
  ['Dzień dobry.', 'proszę o ofertę', 'tekst', 0, 'Dzień dobry. Proszę o ofertę'],
  ['Dzień dobry', 'proszę o ofertę', 'tekst', 18, 'Dzień dobry proszę'],
  ['Dzień dobry', 'proszę o ofertę', 'tekst', 5, 'Dzień dobry'],
  ['Adam', 'nowy', 'imie', 0, 'Adam Nowy'],
  ['500 100 200', '601234567', 'telefon', 0, '601 234 567'],
  ['500 100 200', 'nie pamiętam', 'telefon', 0, '500 100 200'],
])('a field with "%s" hears "%s"', (previous, spoken, tryb, max, value) => {
  expect(appendDictation(previous, spoken, tryb, max)).toBe(value)
})
