/*
 * Takes three dictation windows through the same path on a fake recorder and a server that is
 * offline, and checks that going back does not close them over a recording. Each row starts a
 * recording, leaves it with Escape and the button back to editing, then stops it and goes back
 * once more while it is still unsent. The steps build on each other, because the second press of
 * the microphone only means "stop" if the first way back has left the recording running. A shared
 * onClose mock stands for the loss: once it is called, the dictated words are gone.
 */
import { act, fireEvent, render, screen } from '@testing-library/react'
import { afterEach, expect, test, vi } from 'vitest'
import { OknoSms } from '@/leads/contact/OknoSms'
import { OknoWynikuRozmowy } from '@/leads/meetings/OknoWynikuRozmowy'
import { setAiDisabledHandler } from '@/platform/aiFlags'
import { fakePhoneRecorder, fakeServer } from '@/platform/fakeDevice'
import { QuickCaptureModal } from './QuickCaptureModal'

vi.mock('@/platform/accounts/currentAccount', () => ({ idToken: async () => 'token', auth: {} }))

afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

const onClose = vi.fn()
const rest = { onSave: async () => undefined, onSend: async () => {}, onCommand: async () => {}, onClose }

test.each([
  ['a command', <QuickCaptureModal key="command" isAiProcessing={false} {...rest} />],
  ['an SMS', <OknoSms key="sms" lead={{ id: 'sobol', name: 'Anna Sobol', phone: '601 234 567' }} {...rest} />],
  [
    'a result',
    <OknoWynikuRozmowy key="result" action="success" taskName="sobol m1" onReschedule={() => {}} {...rest} />,
  ],
])('going back from %s drops no recording unasked, running or unsent', async (_, dictated) => {
  // Only these three are faked, so promises still settle by themselves. The timers move through
  // pass, which also lets async work between them run, inside act.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'Date'] })
  for (const level of ['warn', 'error'] as const) vi.spyOn(console, level).mockImplementation(() => {})
  setAiDisabledHandler(() => {})
  fakePhoneRecorder()
  fakeServer('offline', 'offline', 'offline')
  render(dictated)
  // Looked up afresh at each call, since a render may have replaced the button or its label.
  const microphone = () => document.querySelector('button[data-mikrofon]')!
  const press = (button: Element) => act(async () => void fireEvent.click(button))
  const pass = (ms: number) => act(() => vi.advanceTimersByTimeAsync(ms))
  const goBack = async () => {
    // Escape goes to the first dialog in the document, the dictation window itself, as a question
    // may have opened another.
    await act(async () => void fireEvent.keyDown(screen.getAllByRole('dialog')[0], { key: 'Escape' }))
    await press(screen.getByRole('button', { name: 'Wróć do edycji' }))
    await pass(1000)
  }

  await press(microphone())
  await pass(1000)
  await goBack()
  await press(microphone())
  await pass(20_000)
  // Twenty seconds after the stop the button offers to send again. This proves that the sending
  // has failed and that the next way back meets an unsent recording.
  expect(microphone().ariaLabel).toBe('Wyślij nagranie jeszcze raz')
  await goBack()
  expect(onClose).not.toHaveBeenCalled()
})
