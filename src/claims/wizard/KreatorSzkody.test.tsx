import { act, fireEvent, render, screen } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import type { Lead } from '@/core/records/lead'
import type { Policy } from '@/core/records/policy'
import type { SessionUser } from '@/core/records/user'
import { warsawDateInDays } from '@/core/time/today'
import type { ClaimsContext } from '../claimsContext'
import { KreatorSzkody } from './KreatorSzkody'

vi.mock('@/platform/database', () => ({ db: {}, onConnectionChange: () => {}, isOffline: async () => false }))
vi.mock('@/leads/leadData', () => ({ fetchFullLead: async () => null }))
vi.mock('./useCoverageCheck', () => ({
  useCoverageCheck: () => ({ wynik: null, isChecking: false, check: async () => null }),
}))

const user = { uid: 'anna', idd: { status: 'broker' } } as SessionUser
const lead = { id: 'olek', name: 'Olek' } as Lead

async function openWizard(client = lead) {
  render(
    <KreatorSzkody ctx={{} as ClaimsContext} {...{ user, lead: client }} onZapisano={() => {}} onClose={() => {}} />,
  )
  await act(async () => {})
  fireEvent.change(screen.getAllByRole('textbox')[0], { target: { value: 'Złamał rękę' } })
  fireEvent.click(screen.getByRole('button', { name: /^Wypadek/ }))
}

async function goOn() {
  const next = screen.getByRole('button', { name: 'Dalej' })
  next.focus()
  await act(async () => void fireEvent.click(next))
  return next
}

test('a step begins away from the button, and the last one says that the description will not be stored', async () => {
  await openWizard()
  for (const text of ['Mapa ochrony', 'Tryb i zgoda', 'Pierwsza godzina']) {
    const next = await goOn()
    screen.getByText(new RegExp(`${text} \\(`))
    expect(document.activeElement).not.toBe(next)
  }
  screen.getByText(/^Bez zgody sprawa zapisze się bez opisu/)
})

test('a policy from elsewhere that is being typed is added by Enter, and by going on', async () => {
  await openWizard()
  await goOn()
  const type = (insurer: string) => {
    fireEvent.click(screen.getByRole('button', { name: /^Polisa spoza Portfela/ }))
    const field = screen.getByRole('combobox', { name: 'Towarzystwo' })
    fireEvent.change(field, { target: { value: insurer } })
    return field
  }
  expect(fireEvent.keyDown(type('PZU'), { key: 'Enter' }), 'sends no form').toBe(false)
  expect(fireEvent.keyDown(screen.getByRole('checkbox', { name: 'PZU' }), { key: 'Enter' })).toBe(false)
  type('Warta')
  await goOn()
  await act(async () => void fireEvent.click(screen.getByRole('button', { name: 'Wstecz' })))
  for (const insurer of ['PZU', 'Warta'])
    expect(screen.getByRole<HTMLInputElement>('checkbox', { name: insurer }).checked).toBe(true)
})

test('last month’s accident asks which policies were in force then', async () => {
  const day = warsawDateInDays(-20)
  const car = { insurer: 'PZU', policyCategory: 'motor' } as const
  const policies: Policy[] = [
    { ...car, product: 'Former', startDate: warsawDateInDays(-400), endDate: warsawDateInDays(-36) },
    { ...car, product: 'Covering', startDate: warsawDateInDays(-374), endDate: warsawDateInDays(-10) },
    { ...car, product: 'Given up', startDate: warsawDateInDays(-374), policyStatus: 'resignation' },
    { ...car, product: 'Next', startDate: warsawDateInDays(-9), endDate: warsawDateInDays(355) },
  ]
  await openWizard({ ...lead, policies })
  fireEvent.change(screen.getByLabelText(/^Data zdarzenia/), { target: { value: day } })
  await goOn()
  expect(screen.getAllByRole('listitem').map(({ textContent }) => textContent)).toEqual([
    'PZU Formerpo terminie lub rezygnacja',
    'PZU Covering',
    'PZU Given uppo terminie lub rezygnacja',
    'PZU NextPolisa nie działała w dniu zdarzenia',
  ])
})
