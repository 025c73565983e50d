/*
 * Takes the overlay through its whole life on fake time: hidden at first, blocking after the grace
 * period, gone at its limit.
 */
import { act, render, screen } from '@testing-library/react'
import { expect, onTestFinished, test, vi } from 'vitest'
import { noteOverlayMaxMs, NoteProcessingOverlay } from './NoteProcessingOverlay'

/**
 * `dispatchEvent` returns false once a listener has called `preventDefault`, which works only on a
 * cancelable event. So false means that leaving is held up.
 */
const mayLeave = () => dispatchEvent(new Event('beforeunload', { cancelable: true }))

test('it holds the person back while the AI works, but not for ever', () => {
  // Has to come before the render, since the overlay starts its timers on mounting.
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  render(<NoteProcessingOverlay />)
  expect(screen.queryByRole('alertdialog')).toBeNull()

  act(() => void vi.advanceTimersByTime(1000))
  screen.getByRole('alertdialog', { name: 'Przetwarzam notatkę…' })
  expect([globalThis.__kelvoBlokadaNawigacji, mayLeave()]).toEqual([true, false])

  // The clock now stands at 91,000 ms after mounting, past the 90,000 limit.
  act(() => void vi.advanceTimersByTime(noteOverlayMaxMs))
  expect(screen.queryByRole('alertdialog')).toBeNull()
  expect([globalThis.__kelvoBlokadaNawigacji, mayLeave()]).toEqual([false, true])
})
