import { expect, test } from 'vitest'
import {
  kwotaZTekstu,
  kwotyWTekscie,
  liczbaDodatku,
  liczbaZTekstu,
  measure,
  odczytajKwote,
  parseAmount,
  parseLooseInt,
  parseLooseNumber,
  parsujKwoteCelu,
  parsujSkladke,
} from './readAmounts'

test.each([
  [parseAmount, '-1 234,56 zł', 1234.56],
  [parseAmount, '1.234,56', 1234.56],
  [parseAmount, 'brak', 0],
  [parsujSkladke, '-1 234,5 zł', -1234.5],
  [parsujSkladke, '1,234.56 zł', 1234.56],
  [parsujSkladke, 'ok. 100', 0],
  [kwotaZTekstu, '10,456', 10.46],
  [kwotaZTekstu, '12.500 zł', 12_500],
  [kwotaZTekstu, 12.125, 12.13],
  [liczbaZTekstu, ' 1 000,5 ', 1000.5],
  [liczbaZTekstu, '12 zł', NaN],
  [liczbaZTekstu, '', NaN],
  [odczytajKwote, '1.234,56 zł', 1234.56],
  [odczytajKwote, '100,000 PLN', 100_000],
  [odczytajKwote, '1.100.000 zł', 1_100_000],
  [odczytajKwote, 'zł', null],
  [liczbaDodatku, '1 250,5 zł', 1250.5],
  [liczbaDodatku, '1.250,5', 1250.5],
  [liczbaDodatku, '0.125', 0.125],
  [liczbaDodatku, 'zł', null],
  [parsujKwoteCelu, '12.500 zł', 12_500],
  [parsujKwoteCelu, '12.5', 13],
  [parsujKwoteCelu, '-300', 300],
  [parsujKwoteCelu, '1.2.3', null],
  [parsujKwoteCelu, ' ', null],
  [parseLooseNumber, 'ok. 12,5 tys.', 12.5],
  [parseLooseNumber, 0, 0],
  [parseLooseNumber, 'brak', null],
  [parseLooseInt, '-1 250 zł', 1250],
  [parseLooseInt, Infinity, null],
] as const)('%o reads %j as %d', (reader, value, amount) => {
  expect(reader(value)).toBe(amount)
})

test.each([
  ['14', 14],
  ['-3', 1],
  ['200', 90],
  ['', 7],
])('%j days become %i', (typed, days) => {
  expect(measure(typed, 7, 1, 90)).toBe(days)
})

test('a goal can keep its decimals', () => {
  expect(parsujKwoteCelu('12.500,75', { decimals: true })).toBe(12_500.75)
})

test('amounts are found in a sentence, with their scale', () => {
  const text = 'Kredyt 1 200 000 zł, suma 1,5 Mln, 300 tysięcy dla dzieci, 0 długów, składka 2.500.'
  expect(kwotyWTekscie(text)).toEqual([1_200_000, 1_500_000, 300_000, 2500])
})
