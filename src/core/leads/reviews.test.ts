import { expect, test } from 'vitest'
import { msPerDay } from '../time/days'
import type { LeadFields } from '../records/lead'
import { fillReviewSms, reviewCandidateReason, reviewCandidates } from './reviews'

const now = new Date('2026-08-31T12:00:00').getTime()
const daysAgo = (days: number) => new Date(now - days * msPerDay).toISOString()
const answer = (zgoda: boolean) => ({ zgodaKontakt: { zgoda, data: '', kto: '', tresc: '' } })
const paidOn = (ostatniaWyplata: string) => ({
  szkodySkrot: { liczba: 1, otwarte: 0, terminy: [], ostatniaWyplata },
})
const sold = { ...answer(true), phone: '601234567', status: 'Polisa sprzedana', soldAt: daysAgo(10) }

test.each<[string, LeadFields, string | null]>([
  ['sold 2.9 days ago', { soldAt: daysAgo(2.9) }, null],
  ['sold 3 days ago', { soldAt: daysAgo(3) }, 'sprzedaz'],
  ['sold 60 days ago', { soldAt: daysAgo(60) }, 'sprzedaz'],
  ['sold 60.1 days ago', { soldAt: daysAgo(60.1) }, null],
  ['not sold', { status: 'Kontakt' }, null],
  ['who gave the policy back', { policies: [{ soldAt: daysAgo(10), policyStatus: 'resignation' }] }, null],
  ['paid out 30 days ago', { status: 'Kontakt', ...paidOn('2026-08-01') }, 'wyplata'],
  ['paid out tomorrow', paidOn('2026-09-01'), 'sprzedaz'],
  ['refused contact', answer(false), null],
  ['who has died', { szkodySkrot: { ...paidOn('2026-08-20').szkodySkrot, zmarl: true } }, null],
  ['archived', { deleted: true }, null],
  ['out of reach', { phone: 'brak', email: 'brak' }, null],
  ['asked 364 days ago', { prosbaOpinia: { wyslano: daysAgo(364) } }, null],
  ['skipped lately', { prosbaOpinia: { pominieto: daysAgo(1) } }, null],
  ['skipped after an old sending', { prosbaOpinia: { wyslano: daysAgo(365), pominieto: daysAgo(1) } }, 'sprzedaz'],
])('a client %s', (_name, fields, reason) => {
  expect(reviewCandidateReason({ ...sold, ...fields }, now)).toBe(reason)
})

test('payouts are listed before sales', () => {
  const leads = [{ ...sold, name: 'A' }, { name: 'B' }, { ...sold, name: 'C', ...paidOn('2026-08-20') }]
  expect(reviewCandidates(leads, now).map(({ name }) => name)).toEqual(['C', 'A'])
})

test('a text without the link gets it at its end', () => {
  expect(fillReviewSms(' Dziekuje,\n {nazwa_wyswietlana} ', 'Jan $&', 'L')).toBe('Dziekuje, Jan $& L')
})
