import { fireEvent, render, screen } from '@testing-library/react'
import { useEffect, useState } from 'react'
import { expect, test, vi } from 'vitest'
import { FoldedPanel } from './FoldedPanel'
import { hasUnsavedDraft, useUnsavedDraft } from './unsavedDraft'

test('a folded panel marks nothing as seen, and keeps what was typed, which is still asked about', () => {
  const onSeen = vi.fn()
  function Answer() {
    const [text, setText] = useState('')
    useUnsavedDraft(text !== '')
    useEffect(() => void onSeen(), [])
    return <input value={text} onChange={({ target }) => setText(target.value)} />
  }
  render(
    <FoldedPanel title="Sprawy" count={2}>
      <Answer />
    </FoldedPanel>,
  )
  expect(onSeen).not.toHaveBeenCalled()

  const title = screen.getByRole('button', { name: /^Sprawy/ })
  fireEvent.click(title)
  expect(onSeen).toHaveBeenCalledOnce()
  fireEvent.change(screen.getByRole('textbox'), { target: { value: 'Tak, ale' } })
  fireEvent.click(title)
  expect(screen.queryByRole('textbox')).toBeNull()
  expect(hasUnsavedDraft()).toBe(true)

  fireEvent.click(title)
  expect(screen.getByRole('textbox')).toHaveProperty('value', 'Tak, ale')
  fireEvent.change(screen.getByRole('textbox'), { target: { value: '' } })
  expect(hasUnsavedDraft()).toBe(false)
})
