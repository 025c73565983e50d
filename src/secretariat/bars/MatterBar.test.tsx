import { act, fireEvent, render, screen } from '@testing-library/react'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { MatterBar } from './MatterBar'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

test('a matter takes an answer only once it could be seen, and none by the second click of a double click', () => {
  const answer = vi.fn()
  const folding = { ukryty: false, ukryj: vi.fn(), pokaz: vi.fn() }
  const barOf = (matter: string) => (
    <MatterBar matter={matter} tone="danger" label="Pilne" further={1} title="" text="" folding={folding} folded="">
      <button onClick={() => answer(matter)}>Zgoda</button>
    </MatterBar>
  )
  const press = () => act(() => screen.getByText('Zgoda').click())
  const wait = (ms: number) => act(() => vi.advanceTimersByTime(ms))

  const { rerender } = render(barOf('first'))
  press()
  wait(1000)
  press()
  fireEvent.click(screen.getByText('Zgoda'), { detail: 2 })
  rerender(barOf('second'))
  wait(900)
  press()
  expect(answer.mock.calls).toEqual([['first']])
  wait(100)
  press()
  expect(answer.mock.calls).toEqual([['first'], ['second']])
})
