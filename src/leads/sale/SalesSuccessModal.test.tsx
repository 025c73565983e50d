import { fireEvent, render, screen } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { endPage, signInAs } from '@/platform/fakeDevice'
import { SalesSuccessModal } from './SalesSuccessModal'

test('a kind sets how often a typed premium is paid and says so, until somebody has pressed a frequency', () => {
  const soldCategories = ['life', 'motor'] as const
  const calls = { onConfirm: vi.fn(), onClose: vi.fn() }
  const sale = { lead: { id: 'ola' }, rowPreferences: { soldCategories }, ...calls }
  signInAs('anna')
  render(<SalesSuccessModal {...sale} />)
  const press = (name: string) => fireEvent.click(screen.getByText(name))
  const yearly = (amount: string) => screen.getByText((text) => text.replace(/\s/g, '').includes(amount))

  fireEvent.change(screen.getByPlaceholderText('np. 150'), { target: { value: '2894' } })
  press('Komunikacja')
  expect(screen.getByRole('status').textContent).toContain('rocznie')
  press('Rocznie lub jednorazowo')
  expect(screen.queryByRole('status')).toBeNull()
  press('Życie')
  yearly('2894,00')
  endPage()

  render(<SalesSuccessModal {...sale} />)
  press('Życie')
  yearly('2894,00')
  expect(screen.queryByRole('status')).toBeNull()
})
