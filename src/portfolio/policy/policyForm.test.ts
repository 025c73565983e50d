import { expect, test } from 'vitest'
import { firstPolicyForForm, instalmentOf, premiumFor, premiumForInstalment } from './policyForm'

const quarterly = { premium: '1000.00', paymentFrequency: 'quarterly' } as const

test.each([
  ['300', '1200.00'],
  ['12,5 zł', '50.00'],
  ['1.234,50', '4938.00'],
  ['1.200', '4800.00'],
  [',', '0'],
  ['..', '1000.00'],
])('a quarterly instalment typed as "%s" stores %s', (typed, premium) => {
  expect(premiumForInstalment(typed, quarterly, false)).toBe(premium)
})

test('a group pays by person and month', () => {
  const instalment = instalmentOf({ ...quarterly, premium: '1800.00', members: ['A', 'B', 'C'] }, true)
  expect([instalment, premiumFor(2, { premium: '1800.00', people: 3 }), instalmentOf(quarterly, false)]).toEqual([
    '50.00',
    '1200.00',
    '250.00',
  ])
})

test('an old policy opens complete, and keeps a percent typed as "0"', () => {
  const rates = { commissionPercent: '40' }
  expect(firstPolicyForForm({ members: ['Jan'], startDate: '1.3.2024' }, false, rates)).toMatchObject({
    members: [{ name: 'Jan', relation: '?' }],
    startDate: '2024-03-01',
    commissionPercent: '40',
  })
  expect(firstPolicyForForm({ commissionPercent: '0' }, false, rates).commissionPercent).toBe('0')
})
