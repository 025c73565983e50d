import { act, render } from '@testing-library/react'
import { expect, test } from 'vitest'
import type { Lead } from '@/core/records/lead'
import type { StepAfterCall } from '@/leads/contact/calls'
import type { Root } from '../root'
import { useWindowState } from '../state/useWindowState'
import StepsAfterCalls from './stepsAfterCalls'

test('what follows the next call waits until the note about the one before is closed', () => {
  let windows!: ReturnType<typeof useWindowState>
  function Page() {
    windows = useWindowState()
    return <StepsAfterCalls root={windows as unknown as Root} />
  }
  render(<Page />)
  const note = (id: string): StepAfterCall => ({
    window: 'note',
    open() {
      windows.setCallLeadInProgress({ id } as Lead)
      windows.setShowCallPrompt(true)
    },
  })
  const appointment: StepAfterCall = { window: 'calendar', open: () => windows.setIsQuickCalendarModalOpen(true) }
  const shown = () => [windows.showCallPrompt && windows.callLeadInProgress?.id, windows.isQuickCalendarModalOpen]
  const close = () => act(() => windows.setShowCallPrompt(false))

  act(() => windows.setStepsAfterCalls([note('first')]))
  act(() => windows.setStepsAfterCalls((waiting) => [...waiting, note('second'), appointment, note('third')]))
  expect(shown()).toEqual(['first', true])
  close()
  expect(shown()).toEqual(['second', true])
  close()
  expect(shown()).toEqual(['third', true])
  close()
  expect(shown()).toEqual([false, true])
})
