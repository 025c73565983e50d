import { expect, test } from 'vitest'
import type { Organization, StawkiProwizji } from '../records/organization'
import {
  commissionRateKeys,
  comparePolicyCompliance,
  formerRates,
  getEffectiveFinancialPreferences,
  isPolicyAspectImposed,
  normalizeRateText,
  normalizeStructurePolicy,
  type PolicyAspect,
  stawkaBiura,
} from './structurePolicy'

const stawki = Object.fromEntries(commissionRateKeys.map((key) => [key, '15,0'])) as unknown as StawkiProwizji
const under = (politykaStruktury: object): Partial<Organization> => ({ politykaStruktury })

test.each([
  [' 12,5 ', '12.5'],
  [5, '5'],
  ['007', '7'],
  ['1000', '1000'],
  ...['1000.01', '-1', '1e2', '12,5,0', '', 0.125, true].map((wrong) => [wrong, null]),
])('the rate %o reads as %o', (rate, text) => {
  expect(normalizeRateText(rate)).toBe(text)
})

test("imposed rates replace the user's own only when all eight are valid, and never his fee", () => {
  const user = { financialPreferences: { commissionPercent: '10', portfolioServiceFee: '200' } }
  expect(getEffectiveFinancialPreferences(user, under({ stawki }))).toMatchObject({
    commissionPercent: '15',
    portfolioServiceFee: '200',
  })
  expect(getEffectiveFinancialPreferences(user, under({ stawki: { ...stawki, inkasoBonus: '' } }))).toBe(
    user.financialPreferences,
  )
})

test('a changed commission rate leaves the months that are over as they were', () => {
  const change = (office: Partial<Organization>, rate: number, day: string) => ({
    ...{ ...office, ...formerRates(office, new Date(day)), stawkaProwizjiBiura: rate },
  })
  // The first one was a slip.
  let office: Partial<Organization> = change(change({}, 90, '2026-05-09'), 15, '2026-05-10')
  const rates = (...days: string[]) => days.map((day) => stawkaBiura(office, new Date(day)))
  expect(rates('2025-01-01', '2026-05-31')).toEqual([15, 15])
  office = change(change(office, 18, '2026-09-01'), 20, '2026-09-30')
  office = change(office, 12, '2027-01-05')
  expect(rates('2025-01-01', '2026-08-31', '2026-09-01', '2026-12-31', '2027-01-01')).toEqual([15, 15, 20, 20, 12])
  expect(stawkaBiura(office)).toBe(12)
})

test('a malformed policy imposes nothing', () => {
  const odd = { wymagaj2FA: false, ochronaNazwisk: 'tak', dodawanieAgentow: 'menadzer', rodzajeSprzedazy: ['x'] }
  for (const policy of [null, 'x', odd]) {
    expect(Object.values(normalizeStructurePolicy(policy))).toEqual(Array(7).fill(null))
  }
  expect(normalizeStructurePolicy({ rodzajeSprzedazy: ['motor', 'life', 'motor', 'x'] }).rodzajeSprzedazy).toEqual([
    'life',
    'motor',
  ])
})

test.each([
  ['2fa', { wymagaj2FA: false }, false],
  ['ochrona', { ochronaNazwisk: false }, true],
  ['rodzaje', { rodzajeSprzedazy: ['x'] }, true],
  ['stawki', { stawki }, true],
  ['unknown', { wymagaj2FA: true }, false],
])('%s under %o is imposed: %s', (aspect, policy, isImposed) => {
  expect(isPolicyAspectImposed(under(policy), aspect as PolicyAspect)).toBe(isImposed)
})

test('an office without settings has protection and referrers on, and no second factor', () => {
  const policy = { wymagaj2FA: true, ochronaNazwisk: true, polecajacy: 'wszyscy' }
  expect(comparePolicyCompliance({}, policy)).toEqual({ '2fa': false, ochrona: true, polecajacy: true, rodzaje: null })
})
