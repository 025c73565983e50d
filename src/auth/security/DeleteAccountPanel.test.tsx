import { fireEvent, render, screen } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { DeleteAccountPanel } from './DeleteAccountPanel'

const { callFunction } = vi.hoisted(() => ({ callFunction: vi.fn() }))
vi.mock('@/platform/callFunction', () => ({ callFunction }))

const button = (name: string) => screen.getByRole<HTMLButtonElement>('button', { name })

function reachLastStep(typed: string) {
  const handleLogout = vi.fn()
  render(<DeleteAccountPanel user={{ email: 'anna@kelvo.example' }} handleLogout={handleLogout} setAiToast={vi.fn()} />)
  fireEvent.click(button('Usuń moje konto'))
  fireEvent.click(button('Rozumiem, dalej'))
  fireEvent.change(screen.getByRole('textbox'), { target: { value: typed } })
  fireEvent.click(screen.getByRole('checkbox'))
  return handleLogout
}

test.each([
  [true, /Eksport danych biura/],
  [false, /Kopia Bazy/],
])('the warning names a way to save the data that this person has (office export: %s)', (hasOfficeExport, way) => {
  render(
    <DeleteAccountPanel
      user={{ email: '' }}
      hasOfficeExport={hasOfficeExport}
      handleLogout={vi.fn()}
      setAiToast={vi.fn()}
    />,
  )
  fireEvent.click(button('Usuń moje konto'))
  expect(screen.getByText(/^Zanim klikniesz dalej/).textContent).toMatch(way)
})

test("somebody else's address does not confirm", () => {
  reachLastStep('ewa@kelvo.example')
  expect(button('Usuń konto na stałe').disabled).toBe(true)
})

test.each([
  [{ ok: false, answer: { code: 'relogin', error: 'inny tekst' } }, /zaloguj się ponownie/],
  [{ ok: false, answer: { error: 'Konto jest chronione.' } }, /Konto jest chronione/],
  [{ ok: true, answer: {} }, /napisz na support@/],
])('after the refusal %j he stays signed in and can try again', async (result, reason) => {
  callFunction.mockResolvedValueOnce(result).mockResolvedValueOnce({ ok: true, answer: { success: true } })
  const handleLogout = reachLastStep(' ANNA@kelvo.example ')
  fireEvent.click(button('Usuń konto na stałe'))
  await screen.findByText(reason)
  expect(handleLogout).not.toHaveBeenCalled()

  fireEvent.click(await screen.findByRole('button', { name: 'Usuń konto na stałe' }))
  await vi.waitFor(() => expect(handleLogout).toHaveBeenCalledOnce())
})
