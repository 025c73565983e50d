import { expect, test } from 'vitest'
import { openClientForm } from '../client/clientForm'
import { namesClient } from './namesClient'

const policies = [{ id: 'p', members: [{ id: 'm', name: 'Zofia Lis' }] }]
const person = { id: 'a', name: 'Jan Sobol', policies }
const firm = { id: 'b', clientType: 'Instytucja' as const, companyName: 'Rogalik Sp. z o.o.', nip: '779-212-34-56' }

test.each([
  [person, 'UBEZPIECZAJĄCY: SOBOL JAN ADAM', true],
  [person, 'Panu Janowi Sobolowi', true],
  [person, 'Ubezpieczona: Zofia Lis', true],
  [person, 'Nazwisko: SOBOL PESEL: 80010112345 Imię (imiona): JAN', true],
  [person, 'JAN S0B0L', true],
  [person, 'JAN SOBQL', true],
  [person, 'Ubezpieczający: Jan Nowak, w sobotę', false],
  [person, 'Jan Nowak i Ewa Zając, Adam Sobol', false],
  [firm, 'Ubezpieczający: ROGALIK SP Z O.O.', true],
  [firm, 'NIP 7792123456', true],
  [firm, 'Piekarnia Rożek', false],
  [{ id: 'c' }, 'Ubezpieczający: Jan Nowak', true],
])('of %o the document "%s" names somebody: %s', (lead, text, isNamed) => {
  expect(namesClient(text, openClientForm(lead, null))).toBe(isNamed)
})
