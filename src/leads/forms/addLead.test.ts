import { expect, test } from 'vitest'
import type { Coworker, SessionUser } from '@/core/records/user'
import { asShown, findSamePhone, newLeadRecord } from './addLead'
import { emptyNewLead } from '../emptyForms'

test.each([
  ['601 234 567', { phone: '+48 601-234-567' }, true],
  ['+48601234567', { phone: '601234567' }, true],
  ['601234567', { phone: '1234567' }, false],
  ['601234', { phone: '601234567' }, false],
  ['+48601234567', { phone: '48' }, false],
  ['601234567', { phone: '601234567', deleted: true }, false],
  ['601234567', { phone: '601234567', source: 'DEMO' }, false],
])('%s against %o is a duplicate: %s', (phone, lead, isDuplicate) => {
  expect(findSamePhone([lead], phone, '') !== null).toBe(isDuplicate)
})

test('of a couple with one number, the one who is typed a second time is named', () => {
  const couple = ['Marek Zarębski', 'Alicja Zarębska'].map((name) => ({ name, phone: '601234567' }))
  expect(findSamePhone(couple, '601 234 567', 'Alicja Zarębska')).toBe(couple[1])
})

const allUsersDisplayList = [{ uid: 'ewa', email: 'Ewa@biuro.pl' }] as Coworker[]

test.each([
  ['Doradca', false, 'Ewa@biuro.pl', 'me', 'me@biuro.pl', 'me@biuro.pl'],
  ['Manager Zespołu', false, '', 'me', 'me@biuro.pl', 'me@biuro.pl'],
  ['Manager Zespołu', true, 'Ewa@biuro.pl', 'ewa', 'ewa@biuro.pl', 'Ewa@biuro.pl'],
  ['Manager Zespołu', true, '', '', '', 'Użytkownik KELVO'],
])('%s, manager view %s, choosing "%s", adds for "%s"', (role, adminMode, chosen, agentUid, agentEmail, named) => {
  const user = { uid: 'me', email: 'me@biuro.pl', role, orgId: 'biuro' } as SessionUser
  const form = { ...emptyNewLead, agentEmail: chosen, source: '' }

  expect(newLeadRecord({ user, adminMode, allUsersDisplayList }, form, new Date('2026-01-01T23:30Z'))).toMatchObject({
    agentUid,
    agentEmail,
    source: 'Ręcznie',
    validUntil: '2026-04-01',
    history: [{ id: 'INITIAL_ASSIGNMENT', content: `DODANO RĘCZNIE. Agent: ${named}.` }],
  })
})

test.each([
  [' OC i AC ', 'OC i AC'],
  ['', 'Ubezpieczenie na życie'],
])('asked for "%s", a new lead is about "%s"', (needs, policyType) => {
  const user = { uid: 'me', email: 'me@biuro.pl', orgId: 'biuro' } as SessionUser
  const adder = { user, adminMode: false, allUsersDisplayList }
  expect(newLeadRecord(adder, { ...emptyNewLead, needs })).toMatchObject({ policyType })
})

test('a draft of the other kind of client leaves nothing behind that the form does not show', () => {
  const company = {
    companyName: 'Tartak',
    contactPerson: 'Wiesław Sosna',
    managerName: 'Iga Sosna',
    managerPhone: '601',
  }
  const left = { ...emptyNewLead, ...company, name: 'Olga Kruk' }
  const nobody = { contactPerson: '', managerName: '', managerPhone: '' }
  expect(asShown({ ...left, clientType: 'Osoba' })).toMatchObject({
    ...nobody,
    name: 'Olga Kruk',
    companyName: 'Tartak',
  })
  expect(asShown({ ...left, clientType: 'Instytucja' })).toMatchObject({ ...company, name: 'Tartak' })
})
