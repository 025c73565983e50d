import { expect, test } from 'vitest'
import { callerPhoneKey, cleanPhone, formatPhone, normalizujTelefonPl, phoneKeys, phoneNumbersIn } from './phoneNumbers'

test.each([
  ['+48 601 234 567', '601234567', '+48601234567'],
  ['0048601234567', '601234567', '+48601234567'],
  ['(48) 123-45-67', '481234567', '+48481234567'],
  ['+49 601 234 567', '601234567', null],
  ['012 345 678', '012345678', null],
  ['12 345', '12345', null],
])('%s is compared as %s and sent to as %s', (phone, key, international) => {
  expect([callerPhoneKey(phone), normalizujTelefonPl(phone)]).toEqual([key, international])
})

test.each([
  ['601 234 567, 48 123 45 67', ['601234567', '481234567']],
  ['+48 22 123 45 67, 601 234 567', ['+48221234567', '601234567']],
  ['0048 601 234 567 602 345 678', ['0048601234567', '602345678']],
  ['+48 601 234 567 +48 602 345 678', ['+48601234567', '+48602345678']],
  ['601 234 567 602 345 678', ['601234567', '602345678']],
  ['601234567602345678', ['601234567', '602345678']],
  ['601-234-567 / 602-345-678 (żona)', ['601234567', '602345678']],
  ['601234567\n602345678', ['601234567', '602345678']],
  ['22/123 45 67 wew. 12', ['221234567']],
  ['+49 1512 3456789', ['+4915123456789']],
  ['+48 (22) 123 45 67', ['+48221234567']],
  ['12 34 56', ['123456']],
  ['brak', []],
])('%s holds the numbers %j', (phone, numbers) => {
  expect(phoneNumbersIn(phone)).toEqual(numbers)
  expect(phoneKeys(phone)).toEqual(numbers.map(callerPhoneKey))
})

test.each([
  ['600 100 200, +48 601 100 200', '600100200', '600 100 200, 601 100 200'],
  ['+48600100200+49301234567', '+48600100200', '600 100 200, +49301234567'],
  ['600100200 (żona), 601100200', '600100200', '600100200 (żona), 601100200'],
  ['22/123-45-67', '221234567', '221 234 567'],
  ['12 345', '12345', '12 345'],
  ['', '', ''],
])('"%s" is dialled as "%s" and shown as "%s"', (phone, dialled, shown) => {
  expect([cleanPhone(phone), formatPhone(phone)]).toEqual([dialled, shown])
})

test.each([
  ['+48507-919-331', '507 919 331'],
  ['0048795818984', '795 818 984'],
  ['+49 30 1234567', '+49 30 1234567'],
  ['*** *** ***', '*** *** ***'],
  [undefined, ''],
])('%s is shown as %s', (phone, shown) => expect(formatPhone(phone)).toBe(shown))
