import { act, render, screen } from '@testing-library/react'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { ToastMessage } from '@/ui/toastMessage'
import { Toast } from './Toast'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

const pass = (ms: number) => act(() => void vi.advanceTimersByTime(ms))

test.each<[ToastMessage, string, number]>([
  ['Gotowe', 'KELVO', 3000],
  [{ type: 'error', message: 'Nie zapisano' }, 'KELVO: Błąd', 6000],
  [{ type: 'warning', title: 'Kolizja', message: '' }, 'Kolizja', 4000],
])('%j has the title %s and leaves after %i ms', (toast, title, shownMs) => {
  const onClose = vi.fn()
  render(<Toast toast={toast} onClose={onClose} />)
  screen.getByText(title)
  pass(shownMs - 1)
  pass(1)
  pass(299)
  expect(onClose).not.toHaveBeenCalled()
  pass(1)
  expect(onClose).toHaveBeenCalledOnce()
})

test('a toast that arrives while another leaves gets its full time, and so does the first when it returns', () => {
  const onClose = vi.fn()
  const { rerender } = render(<Toast toast="Pierwszy" onClose={onClose} />)
  pass(3000)
  for (const toast of ['Drugi', 'Pierwszy']) {
    rerender(<Toast toast={toast} onClose={onClose} />)
    pass(2999)
    expect(onClose).not.toHaveBeenCalled()
  }
})
