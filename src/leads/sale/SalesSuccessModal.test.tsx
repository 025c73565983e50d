import { fireEvent, render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { expect, test, vi } from 'vitest'
import { addDaysIso } from '@/core/time/days'
import { dataPL } from '@/core/time/formatDates'
import { dzisIso } from '@/core/time/today'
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

test('a sale that is taken for a renewal says of which policy, and can be told that it is none', async () => {
  const user = userEvent.setup()
  const onConfirm = vi.fn()
  const [today, later] = [dzisIso(), addDaysIso(dzisIso(), 4)]
  const flat = { insurer: 'PZU', policyCategory: 'property', premium: 420 }
  const policies = [
    { ...flat, product: 'Dom', endDate: today },
    { ...flat, product: 'Domek letni', endDate: later },
  ]
  signInAs('anna')
  const sale = { lead: { id: 'jan', policies }, rowPreferences: { soldCategories: ['property'] as const } }
  render(<SalesSuccessModal {...sale} onConfirm={onConfirm} onClose={vi.fn()} />)
  const type = (label: string, value: string) => fireEvent.change(screen.getByLabelText(label), { target: { value } })
  const renewal = (name: string) => screen.getByRole<HTMLInputElement>('checkbox', { name })
  const confirmed = async () => {
    await user.click(screen.getByText('Zatwierdź Sprzedaż'))
    return onConfirm.mock.lastCall?.[1].renewsNothing
  }

  type('Produkt', 'Dom')
  fireEvent.change(screen.getByPlaceholderText('np. 150'), { target: { value: '430' } })
  expect(screen.queryByRole('checkbox'), 'while it is incomplete').toBeNull()
  await user.click(screen.getByRole('combobox'))
  await user.click(await screen.findByRole('option', { name: 'PZU' }))
  expect(renewal(`Odnawia: PZU Dom, do ${dataPL(today)}`).checked).toBe(true)
  expect(await confirmed()).toBe(false)
  await user.click(renewal(`Odnawia: PZU Dom, do ${dataPL(today)}`))
  expect(await confirmed()).toBe(true)

  type('Produkt', 'Domek letni')
  expect(renewal(`Odnawia: PZU Domek letni, do ${dataPL(later)}`).checked, 'another one').toBe(true)
  type('Produkt', 'Dom')
  expect(await confirmed(), 'what was said of the first').toBe(true)
})

test('a sale that another device has registered meanwhile, in other words, is told of before it is stored again', async () => {
  const [today, end] = [dzisIso(), addDaysIso(dzisIso(), 364)]
  const sale = { lead: { id: 'adam' }, rowPreferences: { soldCategories: ['motor'] as const } }
  const calls = { onConfirm: vi.fn(), onClose: vi.fn() }
  signInAs('anna')
  const { rerender } = render(<SalesSuccessModal {...sale} {...calls} />)
  fireEvent.change(screen.getByPlaceholderText('np. 150'), { target: { value: '620' } })
  fireEvent.click(screen.getByText('Rocznie lub jednorazowo'))
  await userEvent.click(screen.getByRole('combobox'))
  await userEvent.click(await screen.findByRole('option', { name: 'Warta' }))
  fireEvent.change(screen.getByLabelText('Produkt'), { target: { value: 'autocasco' } })

  const terms = {
    insurer: 'Warta',
    policyCategory: 'motor',
    premium: '620.00',
    startDate: today,
    endDate: end,
  } as const
  const soldAt = new Date(Date.now() + 1000).toISOString()
  const activePolicy = { ...terms, id: 'p1', product: 'AC i OC', number: 'AL/1', soldAt }
  rerender(<SalesSuccessModal {...sale} {...calls} leadNow={{ id: 'adam', activePolicy }} />)
  expect(screen.getByText(/zapisano: Warta · AC i OC · AL\/1/)).toBeTruthy()
})
