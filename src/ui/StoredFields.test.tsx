import { act, render, screen } from '@testing-library/react'
import user from '@testing-library/user-event'
import { useState } from 'react'
import { expect, test, vi } from 'vitest'
import { Button } from './Button'
import { Dialog } from './Dialog'
import { StoredFields } from './StoredFields'
import { TextInput } from './TextInput'

test.each([
  ['its button', '{Tab}{Enter}'],
  ['Enter', '{Enter}'],
])('a note takes no words while it is stored by %s, nor does its window close', async (_, keys) => {
  let finish = () => {}
  function Note() {
    const [note, setNote] = useState('')
    const save = () => new Promise<void>((resolve) => (finish = resolve)).then(() => setNote(''))
    return (
      <StoredFields>
        <TextInput value={note} onChange={setNote} onEnter={save} />
        <Button saves onClick={save}>
          Zapisz
        </Button>
      </StoredFields>
    )
  }
  const onClose = vi.fn()
  render(
    <Dialog title="Klient" onClose={onClose}>
      <Note />
    </Dialog>,
  )
  const field = screen.getByRole<HTMLInputElement>('textbox')
  await user.type(field, `Oddzwoni${keys}`)
  await user.keyboard(' po urlopie{Escape}')
  expect(field.value).toBe('Oddzwoni')
  expect(onClose).not.toHaveBeenCalled()

  await act(async () => finish())
  await user.type(field, 'Nowa')
  expect(field.value).toBe('Nowa')
})
