import { act, render, screen } from '@testing-library/react'
import user from '@testing-library/user-event'
import { useState } from 'react'
import { expect, test, vi } from 'vitest'
import { Button } from './Button'
import { Dialog } from './Dialog'
import { StoredFields } from './StoredFields'
import { TextInput } from './TextInput'

test.each([
  ['its button', '{Tab}{Enter}', 'button'],
  ['Enter', '{Enter}', 'textbox'],
])('a note takes no words while it is stored by %s, nor does its window close', async (_, keys, role) => {
  let finish = () => {}
  function Note() {
    const [note, setNote] = useState('')
    const save = () => new Promise<void>((resolve) => (finish = resolve)).then(() => setNote(''))
    return (
      <StoredFields>
        <TextInput value={note} onChange={setNote} onEnter={save} />
        <Button saves disabled={!note} onClick={save}>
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
  // The Tab key goes on from there, also where the button is off by now.
  expect(document.activeElement).toBe(screen.getAllByRole(role).at(-1))
  await user.type(field, 'Nowa')
  expect(field.value).toBe('Nowa')
})
