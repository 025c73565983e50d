import { act, fireEvent, render, screen } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { fakeRecognisers } from '@/platform/fakeDevice'
import { AutofillPanel } from './AutofillPanel'

test('a description that no AI could read stays on the screen with the reason', async () => {
  const heard = fakeRecognisers()
  const onVoiceAutofill = vi.fn(async () => 'Brak usługi AI')
  render(<AutofillPanel onVoiceAutofill={onVoiceAutofill} onCardScan={async () => {}} setAiToast={() => {}} />)
  const [microphone] = screen.getAllByRole('button')
  await act(async () => void fireEvent.click(microphone))
  act(() => heard[0].hear('Ewa Gajda, księgowa'))
  await act(async () => {
    fireEvent.click(microphone)
    heard[0].end()
  })
  await screen.findByText('Brak usługi AI')
  expect(screen.getByText('Ewa Gajda, księgowa').tagName).toBe('Q')
})
