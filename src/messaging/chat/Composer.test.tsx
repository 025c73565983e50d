import { fireEvent, render, screen } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { Composer } from './Composer'
import type { ComposerState } from './useComposer'

test('whoever has pressed "Wyślij" types on, and records nothing', () => {
  const start = vi.fn()
  const page = (text: string) => {
    const composer = { text, submit: () => rerender(page('')), voice: { startedAt: null, start } }
    return (
      <Composer
        composer={composer as unknown as ComposerState}
        conversation="olek@x.pl"
        isDirector={false}
        enterToSend
      />
    )
  }
  const { rerender } = render(page('Dzień dobry'))
  const send = screen.getByRole('button', { name: 'Wyślij' })
  send.focus()
  fireEvent.click(send)
  expect(document.activeElement).toBe(screen.getByRole('textbox'))
  fireEvent.click(send)
  expect(start).not.toHaveBeenCalled()
})
