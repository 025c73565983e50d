import { expect, test } from 'vitest'
import type { Stored } from '@/core/database/documents'
import type { Lead } from '@/core/records/lead'
import type { InboundContact } from '@/core/records/office'
import { withKnownClients } from './withKnownClients'

const leads = [
  { id: 'elwira', name: 'Elwira Hołub', phone: '+48 731 203 525', contactPerson: '' },
  { id: 'firm', name: 'Transport Pytel', clientType: 'Instytucja', phone: '533405624', managerPhone: '600100200' },
] as Lead[]

test.each([
  ['Elwira Hołub', '731203525', 'elwira'],
  ['pani Hołub', '731 203 525', 'elwira'],
  ['', '731203525', 'elwira'],
  ['Marek Hołub', '731203525', null],
  ['Elwira Hołub', '', null],
  ['Zenon Nowy', '533 405 624', 'firm'],
  ['Marcin', '+48600100200', 'firm'],
])('"%s", written down at "%s" as unknown, is %s for a colleague who sees the cards', (fromName, fromPhone, leadId) => {
  const contact = { id: 'call', fromName, fromPhone, topic: 'Oddzwania', leadId: null } as Stored<InboundContact>
  expect(withKnownClients([contact], leads)).toMatchObject([{ id: 'call', leadId }])
})
