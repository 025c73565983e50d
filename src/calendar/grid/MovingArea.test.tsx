import { fireEvent, render, screen } from '@testing-library/react'
import { afterEach, expect, test, vi } from 'vitest'
import type { CalendarItem } from '@/core/records/calendar'
import { calendarDays } from './calendarDays'
import { movable } from './movable'
import { MovingArea } from './MovingArea'

afterEach(() => void vi.unstubAllGlobals())

test('an entry that is not his to move is not carried', () => {
  const items: CalendarItem[] = ['own', 'invitation'].map((id) => ({ id, date: '2026-09-14', leadName: id }))
  const days = calendarDays([new Date(2026, 8, 14, 12)], { items, blocks: [], country: 'pl', today: '2026-09-14' })
  // Missing in the test's page.
  vi.stubGlobal('CSS', { escape: String })
  const onMove = vi.fn()
  render(
    <MovingArea days={days} mayMove={({ id }) => id === 'own'} onMove={onMove} onLeaveRange={() => {}}>
      {items.map((item) => (
        <article key={item.id} {...movable(item, () => {})}>
          {item.id}
        </article>
      ))}
    </MovingArea>,
  )
  for (const { id } of items)
    for (const key of [' ', 'ArrowRight', ' '])
      fireEvent.keyDown(screen.getByText(id!, { selector: 'article' }), { key })
  expect(onMove.mock.calls).toEqual([[items[0], '2026-09-15']])
})
