import { render, screen } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { marketLeadId } from '@/core/leads/marketLeads'
import { withLeadDefaults } from '@/core/records/lead'
import type { CardProps } from './cardProps'
import { ExchangeButtons } from './ExchangeButtons'

vi.mock('@/ui/useLive', () => ({ useList: () => ({ records: [] }) }))

test.each([
  ['his adviser', { isOwner: true, isGhostMode: false }, 1],
  ['a manager', { isOwner: false, isGhostMode: false }, 0],
  ['the support in his account', { isOwner: true, isGhostMode: true }, 0],
])('a bought client is put on the exchange by %s: %j', (_who, standing, buttons) => {
  const card = {
    lead: withLeadDefaults({ id: marketLeadId('1') }),
    viewer: { user: { uid: 'anna' }, ...standing },
    actions: {},
  } as unknown as CardProps
  render(<ExchangeButtons {...card} />)
  expect(screen.queryAllByRole('button', { name: 'Wystaw na Giełdę B2B' })).toHaveLength(buttons)
})
