import { fireEvent, render, screen } from '@testing-library/react'
import { expect, test } from 'vitest'
import type { CardProps } from '../cardProps'
import { FactList } from './FactList'

test('Escape asks before a typed fact is lost, and closes an untouched one at once', () => {
  render(<FactList {...({ lead: { id: 'ola' }, viewer: { mayEdit: true }, actions: {} } as CardProps)} />)
  const open = () => fireEvent.click(screen.getByText('Dodaj informację'))
  const escape = () => fireEvent.keyDown(window, { key: 'Escape' })
  const input = () => screen.queryByLabelText<HTMLInputElement>('Dodaj informację')

  open()
  escape()
  expect(input()).toBeNull()

  open()
  fireEvent.change(input()!, { target: { value: 'Buduje dom' } })
  escape()
  fireEvent.click(screen.getByText('Wróć do edycji'))
  expect(input()!.value).toBe('Buduje dom')
  escape()
  fireEvent.click(screen.getByText('Wyjdź bez zapisywania'))
  expect(input()).toBeNull()
})
