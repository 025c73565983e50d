/*
 * Renders the SMS panel with a bare user and checks that saving is refused with the right message.
 * Each test expects exactly one toast, so a save that went on to report success after the error
 * would fail it.
 */
import { fireEvent, render, screen } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import type { SettingsProps } from '../../settingsPanel'
import automations from './smsAutomations'

const missing = /SMS podaje Twój numer telefonu/

test('a text that asks to be rung back says that the number is missing, and cannot be switched on without it', async () => {
  const setAiToast = vi.fn()
  // The no-contact message is on from the start without a phone, which accounts for the first
  // warning; its preview shows a sample number instead.
  const user = { uid: 'ala', name: 'Ala', phone: '', autoNoContact: true, smsUnpaidSince: '2026-01-01' }
  render(<automations.Panel {...({ user, setAiToast } as unknown as SettingsProps)} />)
  expect(screen.getByText(/Skończyło się saldo SMS/)).toBeTruthy()
  expect(screen.getAllByText(missing)).toHaveLength(1)
  expect(screen.getByText(/Nie udalo mi sie dodzwonic.*501 234 567/)).toBeTruthy()

  // Switching on the reminder adds the second warning, and as a changed scenario it is what blocks
  // the save.
  fireEvent.click(screen.getByRole('switch', { name: /Przypomnienie o spotkaniu/ }))
  expect(screen.getAllByText(missing)).toHaveLength(2)
  fireEvent.click(screen.getByRole('button', { name: 'Zapisz SMS-y' }))
  expect(setAiToast).toHaveBeenCalledExactlyOnceWith({ type: 'error', message: expect.stringMatching(missing) })
})

test('a text with a mark that nothing fills in is not saved', () => {
  const setAiToast = vi.fn()
  const own = { smsTones: { Birthday: 'own' }, smsTexts: { Birthday: 'Witaj {imie}, pozdrawia {nazwa_wyswietlana}' } }
  const user = { uid: 'ala', name: 'Ala', phone: '501234567', autoBirthday: true, ...own }
  render(<automations.Panel {...({ user, setAiToast } as unknown as SettingsProps)} />)
  const text = screen.getByRole('textbox', { name: /treść/i })
  // The doubled braces contain the known {imie}, yet the whole mark must be reported.
  fireEvent.change(text, { target: { value: 'Witaj {{imie}}!' } })
  fireEvent.click(screen.getByRole('button', { name: 'Zapisz SMS-y' }))
  expect(setAiToast).toHaveBeenCalledExactlyOnceWith({ type: 'error', message: expect.stringContaining('„{{imie}}”') })
})
