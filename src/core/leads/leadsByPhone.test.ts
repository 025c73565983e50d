import { expect, test } from 'vitest'
import type { Lead } from '../records/lead'
import { findLeadByPhone } from './leadsByPhone'

const leads: Partial<Lead>[] = [
  { name: 'Adam Lis', phone: '601234567', deleted: true },
  { name: 'Marek Zarębski', phone: '22 123 45 67, 601-234-567' },
  { name: 'Alicja Zarębska', phone: '+48 601 234 567' },
  { name: 'Jörg Weiß', phone: '601234567' },
  { name: 'Jan Lis', phone: '12345' },
  { name: 'Klub Orkan', phone: '608111222' },
  { name: 'Transport Marek Sowiński', phone: '608111222' },
  { name: 'Marek Sowiński', phone: '608111222' },
  { name: 'Anna Nowak', phone: '61 820 11 00' },
  {
    name: 'Meble Zawada sp. z o.o.',
    clientType: 'Instytucja',
    phone: '61 820 11 00',
    managerName: 'Iza Nowak',
    managerPhone: '600 444 555',
  },
]

test.each([
  ['601 234 567', '', 'Marek Zarębski'],
  ['+48601234567', 'alicja', 'Alicja Zarębska'],
  ['601234567', 'pani Zarebska', 'Alicja Zarębska'],
  ['601234567', 'WEISS JOERG', 'Jörg Weiß'],
  ['601234567', 'Adam Lis', 'Marek Zarębski'],
  ['12345', 'Jan Lis', undefined],
  ['608111222', 'Marek Sowiński', 'Marek Sowiński'],
  ['608111222', 'transport sowiński', 'Transport Marek Sowiński'],
  ['608111222', 'pani Sowińska', 'Marek Sowiński'],
  ['608111222', 'Ewa Gajda', 'Klub Orkan'],
  ['61 820 11 00', 'pani Nowak', 'Anna Nowak'],
  ['61 820 11 00', 'Iza Nowak', 'Meble Zawada sp. z o.o.'],
  ['61 820 11 00', 'Piotr Wilk', 'Meble Zawada sp. z o.o.'],
  ['600444555', '', 'Meble Zawada sp. z o.o.'],
])('at %s "%s" is %s', (phone, name, found) => {
  expect(findLeadByPhone(leads, phone, name)?.name).toBe(found)
})
