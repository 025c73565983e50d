/*
 * Pins down how typed text becomes numbers, from strict readers that take only a bare number to
 * loose ones that pick it out of a sentence. Tables pair each text with its expected value, and
 * very long inputs guard the regular expressions against slow backtracking.
 */
import { expect, test } from 'vitest'
import {
  kwotyWTekscie,
  liczbaZTekstu,
  measure,
  parseLooseInt,
  parseLooseNumber,
  readMoney,
  typedMoney,
} from './readAmounts'

// Three digits after a mark mean thousands, so "1.200" is 1200; a leading zero rules that out, so
// "0.125" is rounded to 0.13. Of a range the first amount counts.
test.each([
  ['1 234,56 zł', 1234.56],
  ['1.234,56', 1234.56],
  ['1,234.56 PLN', 1234.56],
  ['1.200', 1200],
  ['100,000 PLN', 100_000],
  ['1.100.000 zł', 1_100_000],
  ['12\u00a0500,-', 12_500],
  ['200-300', 200],
  ['1 200 - 1 500 zł', 1200],
  ['ok. 300', 300],
  ['-1 234,5 zł', -1234.5],
  ['0.125', 0.13],
  ['33.333333', 33.33],
  ['12,5', 12.5],
  [12.125, 12.13],
  [0, 0],
  ['zł', null],
  ['', null],
  [undefined, null],
  [NaN, null],
  ['9'.repeat(400), null],
])('%j is %d złoty', (typed, amount) => {
  expect(readMoney(typed)).toBe(amount)
})

// With the square of their length these would take minutes.
test.each([
  [' '.repeat(1_000_000), null],
  [`1${' '.repeat(1_000_000)}x`, 1],
  ['1,'.repeat(500_000), null],
  ['-'.repeat(1_000_000), null],
])('a text of any length is read at once', (text, amount) => {
  expect(readMoney(text)).toBe(amount)
})

// `parseLooseInt` keeps nothing but digits, so the minus is lost as well.
test.each([
  [liczbaZTekstu, ' 1 000,5 ', 1000.5],
  [liczbaZTekstu, '12 zł', NaN],
  [liczbaZTekstu, '', NaN],
  [parseLooseNumber, 'ok. 12,5 tys.', 12.5],
  [parseLooseNumber, 0, 0],
  [parseLooseNumber, 'brak', null],
  [parseLooseInt, '-1 250 zł', 1250],
  [parseLooseInt, Infinity, null],
] as const)('%o reads %j as %d', (reader, value, amount) => {
  expect(reader(value)).toBe(amount)
})

// "-3" is a number and gets raised to the minimum, whereas an empty text gives the fallback.
test.each([
  ['14', 14],
  ['-3', 1],
  ['200', 90],
  ['', 7],
])('%j days become %i', (typed, days) => {
  expect(measure(typed, 7, 1, 90)).toBe(days)
})

// The zero is dropped, and the full stop that ends the sentence does not disturb "2.500".
test('amounts are found in a sentence, with their scale', () => {
  const text = 'Kredyt 1 200 000 zł, suma 1,5 Mln, 300 tysięcy dla dzieci, 0 długów, składka 2.500.'
  expect(kwotyWTekscie(text)).toEqual([1_200_000, 1_500_000, 300_000, 2500])
})

test.each([
  ['1480,5', '1\u00a0480,50\u00a0PLN'],
  ['200-300', '200-300 PLN'],
  ['100 000, 200 000', '100 000, 200 000 PLN'],
  ['100 000,200 000', '100 000,200 000 PLN'],
  ['do uzgodnienia', 'do uzgodnienia'],
  ['', ''],
])('%j stands on a screen as %j', (typed, shown) => expect(typedMoney(typed)).toBe(shown))
