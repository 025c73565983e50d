import { expect, test } from 'vitest'
import type { BusinessCard } from '@/core/records/company'
import { emptyNewLead, type NewLeadForm } from '../emptyForms'
import { applyCompany, applyParsedLead, applyScannedCard, withTyped } from './fillNewLead'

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

test('a number typed while a card is read stands, and one from before gives way', () => {
  const card = { name: 'Marek Wójt', phone: '785330972', email: 'm@wojt.pl' }
  const form = { ...emptyNewLead, phone: '785330912' }
  const read = applyScannedCard(form, card)
  expect(withTyped(read, form, emptyNewLead)).toEqual({ ...read, phone: form.phone })
  expect(withTyped(read, form, form)).toEqual(read)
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

test.each([
  ['the next visitor', 'Natalia Wrzos', { ...emptyNewLead, email: 'n@wrzos.pl', agentEmail: 'ola@x.pl' }],
  ['his wife', 'Anna Kania', { ...emptyNewLead, email: 'n@wrzos.pl', agentEmail: 'ola@x.pl' }],
  ['himself', 'Kania', { email: 'n@wrzos.pl', phone: cancelled.phone, message: 'Po zawale' }],
  ['himself, misspelt', 'Zenon Kanija', { phone: cancelled.phone, message: 'Po zawale' }],
  ['nobody', '', { phone: cancelled.phone, message: 'Po zawale' }],
])('after "Anuluj" a dictation about %s takes over what is his', (_, name, rest) => {
  const since = { ...cancelled, email: 'n@wrzos.pl', agentEmail: 'ola@x.pl' }
  const filled = applyParsedLead(since, { name, product: 'Dom' }, cancelled)
  expect(filled).toMatchObject({ ...rest, name: name || cancelled.name, needs: 'Dom', source: filled.source })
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

const kreska = { company: 'Kreska', phone: '223334455' }
const company = { clientType: 'Instytucja', companyName: 'Kreska Sp. z o.o.', phone: '600100200', nip: '123' } as const

test.each<[string, Partial<NewLeadForm>, Partial<BusinessCard>, isKept: boolean]>([
  ['a colleague', { name: 'Anna Nowak', companyName: 'Kreska' }, { ...kreska, name: 'Piotr Nowak' }, false],
  ['her own again', { name: 'Anna Nowak', companyName: 'Kreska' }, { ...kreska, name: 'Nowack Anna' }, true],
  ['who works for the typed company', company, { ...kreska, name: 'Anna Nowak' }, true],
  ['who works for another', company, { ...kreska, name: 'Anna Nowak', company: 'Fiołek' }, false],
  ['another company', company, { ...kreska, company: 'Fiołek Sp. z o.o.' }, false],
])('of a company, the card of %s', (_, before, card, isKept) => {
  const form = { ...emptyNewLead, phone: kreska.phone, message: 'Flota', ...before }
  expect(applyScannedCard(form, card).message).toBe(isKept ? 'Flota' : '')
})

test.each([
  [
    { ...emptyNewLead, ...company },
    { name: 'Anna Nowak', job: 'Prezes', phone: '601', clientType: 'Osoba' },
  ],
  [
    { ...cancelled, companyName: 'Kreska' },
    { job: 'Kierowca', phone: '602', clientType: 'Osoba' },
  ],
])('a dictation that adds to the client being typed leaves the rest', (form, answer) => {
  expect(applyParsedLead({ ...form, message: 'Flota' }, answer)).toMatchObject({ nip: form.nip, message: 'Flota' })
})
