import { fireEvent, render, screen } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { DeleteAccountPanel } from './DeleteAccountPanel'

const { callFunction } = vi.hoisted(() => ({ callFunction: vi.fn() }))
vi.mock('@/platform/callFunction', () => ({ callFunction }))

const emptyWallet = async () => ({ wlasne: 0 })

const button = (name: string) => screen.getByRole<HTMLButtonElement>('button', { name })

async function reachLastStep(typed: string) {
  const handleLogout = vi.fn()
  render(
    <DeleteAccountPanel
      user={{ email: 'anna@kelvo.example' }}
      readWallet={emptyWallet}
      handleLogout={handleLogout}
      setAiToast={vi.fn()}
    />,
  )
  fireEvent.click(button('Usuń moje konto'))
  fireEvent.click(await screen.findByRole('button', { name: 'Rozumiem, dalej', busy: false }))
  fireEvent.change(screen.getByRole('textbox'), { target: { value: typed } })
  fireEvent.click(screen.getByRole('checkbox'))
  return handleLogout
}

test.each([
  ['his way to save an office', { hasOfficeExport: true }, /^Zanim klikniesz dalej.*Eksport danych biura/],
  ['his way to save his clients', {}, /^Zanim klikniesz dalej.*Kopia Bazy/],
  ['the money that he still has', { readWallet: async () => ({ wlasne: 150 }) }, /^W portfelu zostało Ci 150,00/],
  ['that nobody knows of his money', { readWallet: async () => ({ wlasne: 0, error: '503' }) }, /^Nie udało się/],
])('the warning names %s', async (_what, props, sentence) => {
  const nothing = { handleLogout: vi.fn(), setAiToast: vi.fn(), readWallet: emptyWallet }
  render(<DeleteAccountPanel user={{ email: '' }} {...nothing} {...props} />)
  fireEvent.click(button('Usuń moje konto'))
  // Else he could be past it before his money is known.
  expect(screen.getByRole('button', { name: 'Rozumiem, dalej', busy: true })).toBeTruthy()
  await screen.findByText(sentence)
})

test("somebody else's address does not confirm", async () => {
  await reachLastStep('ewa@kelvo.example')
  expect(button('Usuń konto na stałe').disabled).toBe(true)
})

test.each([
  [{ ok: false, answer: { code: 'relogin', error: 'inny tekst' } }, /zaloguj się ponownie/],
  [{ ok: false, answer: { error: 'Konto jest chronione.' } }, /Konto jest chronione/],
  [{ ok: true, answer: {} }, /napisz na support@/],
])('after the refusal %j he stays signed in and can try again', async (result, reason) => {
  callFunction.mockResolvedValueOnce(result).mockResolvedValueOnce({ ok: true, answer: { success: true } })
  const handleLogout = await reachLastStep(' ANNA@kelvo.example ')
  fireEvent.click(button('Usuń konto na stałe'))
  await screen.findByText(reason)
  expect(handleLogout).not.toHaveBeenCalled()

  fireEvent.click(await screen.findByRole('button', { name: 'Usuń konto na stałe' }))
  await vi.waitFor(() => expect(handleLogout).toHaveBeenCalledOnce())
})
