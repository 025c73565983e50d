import { expect, test } from 'vitest'
import { emptyNewLead } from '../emptyForms'
import { applyCompany, applyParsedLead, applyScannedCard } from './fillNewLead'

const typed = { ...emptyNewLead, phone: '600', message: 'Z targów' }

test("a company's card names the client after the company and adds to the notes", () => {
  expect(
    applyScannedCard(typed, { clientType: 'Instytucja', company: 'Kreska', phone: '', phone2: '700' }),
  ).toMatchObject({
    clientType: 'Instytucja',
    name: 'Kreska',
    contactPerson: '',
    phone: '600',
    message: 'Z targów\nDrugi telefon: 700',
  })
})

test('whatever shape the model answers in, the form gets texts', () => {
  const answer = [{ premium: 200, address: { street: 'Polna 1', city: 'Łódź' }, phone: null, clientType: 'Spółka' }]
  expect(applyParsedLead(typed, answer)).toEqual({
    ...typed,
    amount: '200',
    address: 'Polna 1, Łódź',
    source: 'Głosowo (AI)',
  })
})

test('a late answer of the register leaves what was typed meanwhile', () => {
  const asked = { ...emptyNewLead, companyName: 'Hurtownia' }
  const nowhere = { ulica: '', nrDomu: '', kodPocztowy: '', miasto: '' }
  const company = { nazwa: 'PIEKARNIA KŁOS SP. Z O.O.', telefon: '223334455', ...nowhere }
  expect(applyCompany(asked, company)).toEqual({ ...asked, companyName: company.nazwa, phone: company.telefon })
  const form = { ...asked, companyName: 'Kłos' }
  expect(applyCompany(form, company, asked)).toEqual({ ...form, phone: company.telefon })
})

const cancelled = { ...emptyNewLead, name: 'Zenon Kania', phone: '601 100 003', message: 'Po zawale', source: 'Targi' }

test.each([
  ['the next visitor', { name: 'Natalia Wrzos', phone: '799555111' }, '', 'Wizytówka (AI)'],
  ['his own card', { name: 'KANIA Zenon', phone: '223334455' }, 'Po zawale', 'Targi'],
  ['a misspelt name', { name: 'Zenek Kanija', phone: '223334455', phone2: '+48601100003' }, 'Po zawale', 'Targi'],
  ['a card without a number', { name: 'Natalia Wrzos' }, 'Po zawale', 'Targi'],
])('a card takes over what was typed about its own client only: %s', (_, card, message, source) => {
  const filled = applyScannedCard(cancelled, card)
  expect(filled).toMatchObject({ name: card.name, source })
  expect(filled.message.split('\n')[0]).toBe(message)
})

test("a company's form outlasts the card of somebody who works there, and the chosen adviser any card", () => {
  const typed = { ...emptyNewLead, name: 'Firma Kłos', phone: '223334455', message: 'Flota', agentEmail: 'ola@x.pl' }
  const card = { name: 'Anna Nowak', company: 'Kłos', phone: '601100200' }
  expect(applyScannedCard(typed, card)).toMatchObject({ name: 'Anna Nowak', message: 'Flota', agentEmail: 'ola@x.pl' })
  const next = applyScannedCard(typed, { ...card, company: 'Bruk' })
  expect(next).toMatchObject({ message: '', agentEmail: 'ola@x.pl' })
})

test('a dictation about the next visitor takes over nothing either', () => {
  const next = { name: 'Natalia Wrzos', phone: '799555111' }
  expect(applyParsedLead(cancelled, next)).toEqual({ ...emptyNewLead, ...next, source: 'Głosowo (AI)' })
})
