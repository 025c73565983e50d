import { fireEvent, render, screen } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { SalesSuccessModal } from './SalesSuccessModal'

test('a kind that makes a quarterly premium a yearly one says so, until the frequency is put right', () => {
  const soldCategories = ['life', 'motor'] as const
  const calls = { onKeep: vi.fn(), onConfirm: vi.fn(), onClose: vi.fn() }
  render(<SalesSuccessModal lead={{ id: 'ola' }} rowPreferences={{ soldCategories }} kept={undefined} {...calls} />)
  const press = (name: string) => fireEvent.click(screen.getByText(name))
  fireEvent.change(screen.getByPlaceholderText('np. 150'), { target: { value: '250' } })
  press('Kwartalnie')
  press('Komunikacja')
  expect(screen.getByRole('status').textContent).toContain('rocznie')
  press('Kwartalnie')
  expect(screen.queryByRole('status')).toBeNull()
})
