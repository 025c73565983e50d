import { expect, test } from 'vitest'
import { withLeadDefaults } from '@/core/records/lead'
import type { CardProps } from '../cardProps'
import policiesSection from './PoliciesSection'

test.each([
  ['a buyer has', 'Polisa sprzedana', {}, true],
  ['a prospect entered in his portal', 'Kontakt', { zPaneluKlienta: true }, true],
  ['were left from a sale that was undone', 'Kontakt', {}, false],
])('policies that %s are listed: %4$s', (_case, status, fields, isListed) => {
  const lead = withLeadDefaults({ id: 'a', status, policies: [{ insurer: 'PZU', ...fields }] })
  expect(policiesSection.when({ lead, isLoading: false } as CardProps)).toBe(isListed)
})
