import { render } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import type { CardProps } from './cardProps'
import { CardSections } from './CardSections'

const drawOwn = vi.hoisted(() => vi.fn(() => 'own '))

vi.mock('./sections/NarrowActions', () => ({ default: { place: 'bottom', order: 200, Component: drawOwn } }))

test('sections of other subsystems stand among the own ones, and do not redraw them', () => {
  const card = { lead: { id: 'a' } } as CardProps
  const sections = (typed: string) => (
    <CardSections
      place="bottom"
      card={card}
      guests={[
        { place: 'bottom', order: 210, node: `after ${typed}` },
        { place: 'bottom', order: 30, node: 'before ' },
        { place: 'left', order: 40, node: 'elsewhere' },
      ]}
    />
  )
  const { container, rerender } = render(sections('a'))
  expect(container.textContent).toBe('before own after a')

  rerender(sections('ab'))
  expect(container.textContent).toBe('before own after ab')
  expect(drawOwn).toHaveBeenCalledOnce()
})
