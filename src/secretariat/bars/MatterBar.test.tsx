import { fireEvent, render, screen } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { MatterBar } from './MatterBar'

test('the second click of a double click does not answer the matter that has taken the place of the first', () => {
  const answer = vi.fn()
  const folding = { ukryty: false, ukryj: vi.fn(), pokaz: vi.fn() }
  render(
    <MatterBar tone="danger" label="Pilne" further={1} title="Pierwsza" text="" folding={folding} folded="">
      <button onClick={answer}>Zgoda</button>
    </MatterBar>,
  )
  fireEvent.click(screen.getByText('Zgoda'), { detail: 1 })
  fireEvent.click(screen.getByText('Zgoda'), { detail: 2 })
  expect(answer).toHaveBeenCalledOnce()
})
