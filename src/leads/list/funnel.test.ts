import { expect, test } from 'vitest'
import type { Policy } from '@/core/records/policy'
import { withLeadDefaults } from '@/core/records/lead'
import { isoDateInDays } from '@/core/time/today'
import { forecastOf } from './funnel'

const cover = (premium: number, from: number, more: Policy = {}): Policy => ({
  ...{ premium, policyCategory: 'property', startDate: isoDateInDays(from), endDate: isoDateInDays(from + 364) },
  ...more,
})

const trip = (premium: number, from: number) =>
  cover(premium, from, { policyCategory: 'travel', endDate: isoDateInDays(from + 9) })

test.each<[string, Policy[], number]>([
  ['his amount while nobody has entered a policy', [], 700],
  ['also beside what he told of in his portal', [cover(90, -5, { zPaneluKlienta: true })], 700],
  ['the renewal alone, when it has begun', [cover(800, -400), cover(850, -35)], 850],
  ['and when it waits for the end', [cover(800, -350), cover(850, 15)], 850],
  ['two homes', [cover(800, -350), cover(300, -100)], 1100],
  [
    'nothing for what has ended or was given up',
    [cover(800, -400), cover(300, -9, { policyStatus: 'resignation' })],
    0,
  ],
  ['each trip for a year after it', [-500, -300, 20].map((day) => trip(200, day)), 400],
  ['a policy without dates', [{ premium: '1 200', policyCategory: 'life' }, cover(300, -9)], 1500],
])('the funnel sums %s', (_what, policies, premium) => {
  expect(forecastOf([withLeadDefaults({ id: 'one', status: 'Polisa sprzedana', amount: 700, policies })])).toBe(premium)
})
