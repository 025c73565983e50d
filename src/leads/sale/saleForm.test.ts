import { expect, test } from 'vitest'
import { opcjaInne } from '@/core/policies/insurers'
import { newSaleForm, saleDetailsOf, saleErrors, type SaleForm, withEndDate } from './saleForm'

const form: SaleForm = { ...newSaleForm(['life', 'motor'], '2025-01-15'), amount: '150', insurer: 'PZU' }

test.each<[Partial<SaleForm>, string | undefined, string]>([
  [{ startDate: '2025-02-01' }, undefined, '2026-01-31'],
  [{ startDate: '2024-02-29', duration: 5 }, undefined, '2029-02-28'],
  [{ duration: 'age', age: '67' }, '15.04.1980', '2047-04-14'],
  [{ duration: 'age', age: '6' }, '15.04.1980', '2026-01-14'],
  [{ duration: 'age', age: '67' }, '15.04.80', '2047-04-14'],
  [{ duration: 'age', age: '67' }, '45', '2026-01-14'],
  [{ duration: 'manual', startDate: '2025-02-01' }, undefined, '2026-01-14'],
])('%o, born %s, ends on %s', (change, birthdate, endDate) => {
  expect(withEndDate({ ...form, ...change }, birthdate).endDate).toBe(endDate)
})

test('whoever sells only motor policies starts with them, paid yearly', () => {
  const motor = { ...newSaleForm(['motor']), amount: '1200' }
  expect(saleDetailsOf(motor)).toMatchObject({ policyCategory: 'motor', amount: '1200.00', policyNumber: 'W toku' })
  expect(saleDetailsOf(motor).product).not.toBe('')
})

test.each<[product: string, category: SaleForm['category'], sold: SaleForm['category']]>([
  ['Autocasco', undefined, 'motor'],
  ['Autocasco', 'other', 'other'],
  ['Pakiet Plus', undefined, undefined],
])('"%s", chosen as %s, is sold as %s', (product, category, sold) => {
  expect(saleDetailsOf({ ...form, product, category }).policyCategory).toBe(sold)
})

test.each([
  ['150,50', '150,50', '602.00'],
  ['1.200 zł', '1.200', '4800.00'],
  ['200-300', '200', '800.00'],
])('a quarterly premium typed as "%s" is noted as %s and makes %s a year', (typed, monthlyAmount, amount) => {
  expect(saleDetailsOf({ ...form, amount: typed, frequency: 'quarterly' })).toMatchObject({
    amount,
    monthlyAmount,
    product: '',
    policyCategory: undefined,
  })
})

test.each<[Partial<SaleForm>, string[]]>([
  [{}, []],
  [{ amount: '', insurer: '' }, ['amount', 'insurer']],
  [{ amount: 'sto' }, ['amount']],
  [{ amount: '-5' }, ['amount']],
  [{ insurer: opcjaInne, otherInsurer: ' ' }, ['otherInsurer']],
  [{ endDate: '2024-12-31' }, ['endDate']],
])('%o is wrong in %j', (change, fields) => {
  const errors = Object.entries(saleErrors({ ...form, ...change }))
  expect(errors.filter(([, error]) => error).map(([field]) => field)).toEqual(fields)
})
