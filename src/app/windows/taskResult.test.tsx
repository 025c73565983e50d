import { cleanup, fireEvent, render, screen } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { keptForms } from '@/platform/keptForms'
import { endPage, signInAs } from '@/platform/fakeDevice'
import type { Root } from '../root'
import TaskResult from './taskResult'

vi.mock('@/platform/dictation')

test('what was agreed is there again when the phone has ended the page, until the window is left', () => {
  const outcomeModal = { isOpen: true, leadId: 'sobol', meetingId: 'm1', isGlobal: false, action: 'success' }
  const root = { user: { uid: 'anna' }, outcomeModal, setOutcomeModal: vi.fn() } as unknown as Root
  const field = () => screen.getByRole<HTMLTextAreaElement>('textbox')
  signInAs('anna')
  render(<TaskResult root={root} />)
  fireEvent.change(field(), { target: { value: 'Suma 600 tys.' } })
  endPage()

  render(<TaskResult root={root} />)
  expect(field().value).toBe('Suma 600 tys.')
  fireEvent.click(screen.getByRole('button', { name: 'Wróć' }))
  cleanup()
  expect(keptForms('anna')).toEqual([])
})
