import { fireEvent, render, screen } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import type { Delegation } from '@/core/records/secretariat'
import { setAiToast } from '@/ui/aiToast'
import { RequestToBossModal } from './RequestToBossModal'
import { sendRequest } from './sendRequest'

vi.mock('@/platform/dictation')
vi.mock('@/ui/aiToast')
vi.mock('./sendRequest', async (original) => ({ ...(await original<object>()), sendRequest: vi.fn() }))

const boss = { bossUid: 'jan', bossEmail: 'jan@x.pl', bossName: 'Jan Lis' } as Delegation

test.each([
  ['sent', () => Promise.resolve('id'), 'Wysłane do: Jan Lis.'],
  ['refused', () => Promise.reject(new Error('Plik jest za duży')), 'Plik jest za duży'],
])('a matter that is %s after its window was left closes no other window', async (_, answer, message) => {
  vi.mocked(sendRequest).mockImplementation(() => new Promise((resolve) => setTimeout(resolve)).then(answer))
  const onClose = vi.fn()
  const ala = { uid: 'ala', email: 'ala@x.pl' }
  const opened = { user: ala, orgId: 'biuro', bosses: [boss], leads: [], globalEvents: [], onClose }
  const { unmount } = render(<RequestToBossModal {...opened} prefillQuestion="Czy podpisać?" />)
  fireEvent.click(screen.getByRole('button', { name: 'Wyślij do: Jan Lis' }))
  unmount()
  await vi.waitFor(() => expect(setAiToast).toHaveBeenLastCalledWith(expect.objectContaining({ message })))
  await new Promise((resolve) => setTimeout(resolve))
  expect(onClose).not.toHaveBeenCalled()
})
