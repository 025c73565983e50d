import { render, screen } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { ServerTime } from '@/core/database/documents'
import { SendHistory } from './SendHistory'

const campaign = Array.from({ length: 50 }, (_, index) => ({
  id: `c${index}`,
  to: `czytelnik${index}@poczta.pl`,
  createdAt: new ServerTime(Date.parse('2026-05-04T10:00:00Z')),
}))
const letter = { id: 'l', to: 'ewa@poczta.pl', createdAt: '2026-05-05T10:00:00Z' }

vi.mock('@/ui/useLive', async (importOriginal) => ({
  ...(await importOriginal<object>()),
  useList: (_path: unknown, [, { value }]: [unknown, { value: unknown }]) => ({
    records: typeof value === 'string' ? [letter] : campaign,
  }),
}))

test("a secretary's letter of today stands before a large campaign of yesterday", () => {
  render(<SendHistory uid="a" />)
  expect(screen.getAllByRole('row')[1].textContent).toContain(letter.to)
})
