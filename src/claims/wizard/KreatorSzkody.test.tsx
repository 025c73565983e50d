import { act, fireEvent, render, screen } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import type { Lead } from '@/core/records/lead'
import type { SessionUser } from '@/core/records/user'
import type { ClaimsContext } from '../claimsContext'
import { KreatorSzkody } from './KreatorSzkody'

vi.mock('@/platform/database', () => ({ db: {}, onConnectionChange: () => {}, isOffline: async () => false }))
vi.mock('@/leads/leadData', () => ({ fetchFullLead: async () => null }))
vi.mock('./useCoverageCheck', () => ({
  useCoverageCheck: () => ({ wynik: null, isChecking: false, check: async () => null }),
}))

test('a step begins away from the button, and the last one says that the description will not be stored', async () => {
  const user = { uid: 'anna', idd: { status: 'broker' } } as SessionUser
  const lead = { id: 'olek', name: 'Olek' } as Lead
  render(<KreatorSzkody ctx={{} as ClaimsContext} {...{ user, lead }} onZapisano={() => {}} onClose={() => {}} />)
  await act(async () => {})
  const [description] = screen.getAllByRole('textbox')
  fireEvent.change(description, { target: { value: 'Złamał rękę' } })
  fireEvent.click(screen.getByRole('button', { name: /^Wypadek/ }))
  for (const text of ['Mapa ochrony', 'Tryb i zgoda', 'Pierwsza godzina']) {
    const next = screen.getByRole('button', { name: 'Dalej' })
    next.focus()
    await act(async () => void fireEvent.click(next))
    screen.getByText(new RegExp(`${text} \\(`))
    expect(document.activeElement).not.toBe(next)
  }
  screen.getByText(/^Bez zgody sprawa zapisze się bez opisu/)
})
