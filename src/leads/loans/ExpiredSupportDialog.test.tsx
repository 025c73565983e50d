import { fireEvent, render, screen } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { type Stored, ServerTime } from '@/core/database/documents'
import type { LeadLoan } from '@/core/records/lead'
import * as lostTexts from '@/ui/lostTexts'
import { ExpiredSupportDialog } from './ExpiredSupportDialog'

const loan = { id: 'lead_helper', leadName: 'Jan Sobol', createdAt: '2026-12-30', expiresAt: new ServerTime(0) }

test('whose client is lent to him again while he writes the closing note gets his words back, and the next one is empty', () => {
  const giveBack = vi.spyOn(lostTexts, 'giveBack').mockImplementation(() => {})
  const dialogOf = (loans: object[]) => (
    <ExpiredSupportDialog loans={loans as Stored<LeadLoan>[]} onSave={async () => {}} />
  )
  const { rerender } = render(dialogOf([loan]))
  fireEvent.change(screen.getByRole('textbox'), { target: { value: 'Chce ubezpieczyć działkę' } })
  vi.spyOn(performance, 'now').mockReturnValue(Infinity)
  rerender(dialogOf([]))
  expect(giveBack.mock.calls).toEqual([['Jan Sobol', 'Chce ubezpieczyć działkę']])

  rerender(dialogOf([{ ...loan, createdAt: '2027-01-06' }]))
  expect(screen.getByRole<HTMLTextAreaElement>('textbox').value).toBe('')
  vi.restoreAllMocks()
})
