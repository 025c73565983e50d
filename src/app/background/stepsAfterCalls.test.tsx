import { act, fireEvent, render } from '@testing-library/react'
import { expect, test } from 'vitest'
import type { Lead } from '@/core/records/lead'
import { handleInitiateCall, type StepAfterCall } from '@/leads/contact/calls'
import { stageHandlers } from '../guide/guideStage'
import type { GuideStep } from '../guide/guideStep'
import type { Root } from '../root'
import { useWindowState } from '../state/useWindowState'
import StepsAfterCalls from './stepsAfterCalls'

test('what follows a call waits while a window about another one is open, and while he types or calls', async () => {
  let windows!: ReturnType<typeof useWindowState>
  function Page() {
    windows = useWindowState()
    return <StepsAfterCalls root={windows as unknown as Root} />
  }
  render(<Page />)
  // The file before this one may have typed until just now.
  fireEvent.keyDown(document.body)
  const note = (id: string): StepAfterCall => {
    return () => {
      windows.setCallLeadInProgress({ id } as Lead)
      windows.setShowCallPrompt(true)
    }
  }
  const appointment: StepAfterCall = () => windows.setIsQuickCalendarModalOpen(true)
  const shown = () => [windows.showCallPrompt && windows.callLeadInProgress?.id, windows.isQuickCalendarModalOpen]
  const closeNote = () => act(() => windows.setShowCallPrompt(false))

  act(() => windows.setStepsAfterCalls([note('first')]))
  act(() => windows.setStepsAfterCalls((waiting) => [...waiting, note('second'), appointment, note('third')]))
  expect(shown()).toEqual(['first', false])
  closeNote()
  expect(shown()).toEqual(['second', false])
  closeNote()
  expect(shown()).toEqual([false, true])
  act(() => windows.setIsQuickCalendarModalOpen(false))
  expect(shown()).toEqual(['third', false])

  closeNote()
  // On the card of the client whom he has called since.
  fireEvent.input(document.body)
  act(() => windows.setStepsAfterCalls([note('fourth')]))
  expect(shown()).toEqual([false, false])
  const dialling = { ...windows, user: { uid: '' }, setAiToast() {} }
  await act(() => handleInitiateCall(dialling, { id: 'next', phone: '601234567' } as Lead))
  fireEvent.click(document.body)
  expect(shown(), 'until he has said how the next call went').toEqual([false, false])
  act(() => windows.setCallResultLead(null))
  expect(shown()).toEqual(['fourth', false])

  const guided = () => {
    return { ...windows, latestOwnLead: { id: 'own' }, setGuideDemo() {}, setNewLead() {} } as unknown as Root
  }
  act(() => void stageHandlers.runAction(guided(), 'openCallResultDemo'))
  closeNote()
  act(() => windows.setStepsAfterCalls([note('fifth')]))
  expect(shown(), 'while the guide shows how a call is answered').toEqual([false, false])
  act(() => stageHandlers.leaveStep(guided(), {} as GuideStep))
  expect(shown()).toEqual(['fifth', false])
})
