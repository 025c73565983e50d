/*
 * Checks clientView on a motor policy and its renewal, neither of which states a last day.
 */
import { expect, test } from 'vitest'
import type { Policy } from '@/core/records/policy'
import { clientView } from './clientView'

test('a car’s policy without a last day is over once it is renewed, and only the new one has instalments', () => {
  const old: Policy = {
    ...{ id: 'old', insurer: 'PZU', policyCategory: 'motor', number: 'A/100001', startDate: '2024-12-10' },
    ...{ premium: '1200', paymentFrequency: 'monthly' },
  }
  const policies = [old, { ...old, id: 'next', startDate: '2025-12-10' }]
  const { pilne, polisy } = clientView({ policies }, [], [], '2026-03-05')
  // A yearly 1200 paid monthly makes 100, and the due day lies five days after the given today.
  expect(pilne).toEqual([{ typ: 'rata', polisa: 'next', data: '2026-03-10', kwota: 100 }])
  expect(polisy.map((policy) => policy.do)).toEqual(['2025-12-09', ''])
})
