import { expect, test } from 'vitest'
import { callerPhoneKey, findLeadByPhone, formatPhone, normalizujTelefonPl } from './phoneNumbers'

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

test('a lead is found by his number, with its prefix or without, and not in the trash', () => {
  const leads = [{ phone: '601234567', deleted: true }, { phone: '601-234-567' }, { phone: '12345' }]
  expect(findLeadByPhone(leads, '601 234 567')).toBe(leads[1])
  expect(findLeadByPhone(leads, '+48601234567')).toBe(leads[1])
  expect(findLeadByPhone(leads, '12345')).toBeNull()
})

test.each([
  ['+48507-919-331', '507 919 331'],
  ['0048795818984', '795 818 984'],
  ['+49 30 1234567', '+49 30 1234567'],
  ['*** *** ***', '*** *** ***'],
  [undefined, ''],
])('%s is shown as %s', (phone, shown) => expect(formatPhone(phone)).toBe(shown))
