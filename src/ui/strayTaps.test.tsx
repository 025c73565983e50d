import { fireEvent, render, screen } from '@testing-library/react'
import { useState } from 'react'
import { expect, test, vi } from 'vitest'
import { ConfirmModal } from './ConfirmModal'
import { Dialog } from './Dialog'

// In a browser, events go by the same clock.
vi.spyOn(performance, 'now').mockImplementation(() => new Event('now').timeStamp)

function tap(name: string, clientX = 200) {
  const button = screen.getByRole('button', { name, hidden: true })
  fireEvent.pointerDown(button)
  fireEvent.click(button, { clientX, clientY: 500 })
}

const later = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms))

function Behind({ onDelete }: { onDelete: () => void }) {
  const [isOpen, setOpen] = useState(true)
  return (
    <>
      <button onClick={onDelete}>Usuń</button>
      {isOpen && (
        <Dialog title="Zadanie">
          <button onClick={() => setOpen(false)}>Zapisz</button>
        </Dialog>
      )}
    </>
  )
}

test.each([
  ['the second tap of two does nothing', 0, 205, 0],
  ['a tap somewhere else counts', 0, 300, 1],
  ['a later tap counts', 450, 205, 1],
])('behind a window that has closed %s', async (_, wait, x, calls) => {
  const onDelete = vi.fn()
  render(<Behind onDelete={onDelete} />)
  tap('Zapisz')
  await later(wait)
  tap('Usuń', x)
  expect(onDelete).toHaveBeenCalledTimes(calls)
})

test('a tap after a key has closed the window counts', () => {
  const onDelete = vi.fn()
  render(<Behind onDelete={onDelete} />)
  tap('Zapisz')
  fireEvent.keyDown(document.body, { key: 'Escape' })
  tap('Usuń', 205)
  expect(onDelete).toHaveBeenCalledOnce()
})

test('quick taps in a row count once something was pressed where a window has closed', () => {
  const [onDelete, onCall] = [vi.fn(), vi.fn()]
  render(
    <>
      <Behind onDelete={onDelete} />
      <button onClick={onCall}>Zadzwoń</button>
    </>,
  )
  tap('Zapisz')
  tap('Usuń', 300)
  tap('Zadzwoń', 300)
  expect([onDelete, onCall].map(({ mock }) => mock.calls.length)).toEqual([1, 1])
})

test('a question that comes while somebody types has no answer under his finger', async () => {
  const onConfirm = vi.fn()
  const pageWith = (isOpen: boolean) => (
    <>
      <textarea />
      <ConfirmModal isOpen={isOpen} message="Oznaczyć jako wykonane?" onConfirm={onConfirm} />
    </>
  )
  const { rerender } = render(pageWith(false))
  const field = screen.getByRole('textbox')
  field.focus()
  fireEvent(field, new InputEvent('input', { bubbles: true }))
  rerender(pageWith(true))
  tap('Tak')
  expect(onConfirm).not.toHaveBeenCalled()
  await vi.waitFor(() => expect(document.activeElement).toBe(screen.getByRole('alertdialog')))

  await later(650)
  tap('Tak')
  expect(onConfirm).toHaveBeenCalledOnce()
})
