import { render, screen } from '@testing-library/react'
import { expect, test } from 'vitest'
import { makeHistoryEntry } from '@/core/leads/leadHistory'
import type { CardProps } from '../cardProps'
import { Timeline } from './Timeline'

const sale = makeHistoryEntry('sold', '🏆 SPRZEDAŻ: PZU. Składka roczna: 1200.00 PLN. Czas: 1 lat(a).', 'ewa@biuro.pl')

test.each([
  [false, true],
  [true, false],
])('with amounts hidden: %s, the premium of a sale can be read and edited: %s', (hidesAmounts, isOpen) => {
  const viewer = { hidesAmounts, mayWrite: true, nameOf: (email) => email } as CardProps['viewer']
  const card = { lead: { id: 'a' }, viewer, actions: {} } as CardProps
  render(<Timeline card={card} entries={[sale]} />)
  expect(screen.getByText(/SPRZEDAŻ: PZU/).textContent.includes('1\u00a0200,00')).toBe(isOpen)
  expect(screen.queryAllByRole('button').length > 0).toBe(isOpen)
})
