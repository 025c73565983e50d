import { expect, test } from 'vitest'
import { openClientForm } from '../client/clientForm'
import { documentDoubt } from './documentDoubt'

const car = { id: 'car', insurer: 'Ergo Hestia', number: '4360-0199', startDate: '2026-02-20', endDate: '2027-02-19' }
const house = { id: 'house', insurer: 'Warta', number: '', startDate: '2026-03-01', endDate: '2027-02-28' }
const life = { id: 'life', insurer: 'PZU', policyCategory: 'life', number: 'Z/700002', startDate: '2019-03-15' }
const fresh = { id: 'fresh', startDate: '2026-12-29' }
const form = openClientForm({ id: 'a', name: 'Jan Lis', policies: [car, house, life, fresh] }, null)
const clients = [
  { id: 'a', name: 'Jan Lis', policies: [car] },
  { id: 'b', name: 'Ola Mak', policies: [{ insurer: 'PZU', number: 'PO 1023456' }] },
]

const sameCar = { insurer: 'STU ERGO Hestia SA', number: 43600199, startDate: '2026-02-20' }
const sameHouse = { insurer: 'TUiR Warta S.A.', startDate: '2026-03-01', premium: '500' }
const known = (client: string) => expect.stringMatching(`już w portfelu \\(${client}\\)`)
const another = expect.stringContaining('innej polisy')

test.each([
  ['car', 'its own document, also that of the next year', { ...sameCar, startDate: '2027-02-20' }, null],
  ['car', 'that of his other car', { ...sameCar, number: '55577712' }, another],
  ['car', 'one without a number', { insurer: 'Ergo Hestia', startDate: '2026-02-25' }, null],
  ['fresh', 'one that he has without its number', { ...sameHouse, number: '908-26' }, known('Jan Lis')],
  ['house', 'its own', { ...sameHouse, number: '908-26' }, null],
  ['house', 'one that began at another time', { number: '908-26', startDate: '2026-08-01' }, another],
  ['fresh', 'a policy that nobody has yet', { insurer: 'PZU', number: '77/2026', startDate: '2026-03-01' }, null],
  ['fresh', 'one that he has already', sameCar, known('Jan Lis')],
  ['fresh', 'the next one under the same number', { ...sameCar, startDate: '2027-02-20' }, null],
  ['fresh', 'the letter of a life policy’s anniversary', { ...life, startDate: '2026-03-15' }, known('Jan Lis')],
  ['fresh', 'one that another client has', { number: 'PO1023456' }, known('Ola Mak')],
  ['fresh', 'one whose number only ends alike', { number: '1023456' }, null],
])('the policy "%s" gets %s', (policyId, _what, read, doubt) => {
  const isNew = { ...form, presetStarts: ['fresh'] }
  expect(documentDoubt(isNew, policyId, read, clients)).toEqual(doubt)
})
