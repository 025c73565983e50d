import { fireEvent, render, screen } from '@testing-library/react'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { reloadIfReachable } from '@/platform/missingCode'
import { PullIndicator } from './PullIndicator'

vi.mock('@/platform/missingCode', () => ({ reloadIfReachable: vi.fn() }))

beforeEach(() => void vi.useFakeTimers())
afterEach(() => {
  vi.useRealTimers()
  vi.mocked(reloadIfReachable).mockClear()
})

test.each([
  { movedPx: 59, scrollTop: 0, heldMs: 500, asks: false, reloads: false },
  { movedPx: 288, scrollTop: 0, heldMs: 500, asks: false, reloads: false },
  { movedPx: 292, scrollTop: 0, heldMs: 500, asks: true, reloads: true },
  { movedPx: 600, scrollTop: 0, heldMs: 100, asks: true, reloads: false },
  { movedPx: 400, scrollTop: 30, heldMs: 500, asks: false, reloads: false },
])('$movedPx px from $scrollTop px down, held for $heldMs ms, reloads: $reloads', (pull) => {
  const { movedPx, scrollTop, heldMs, asks, reloads } = pull
  const area = Object.assign(document.createElement('main'), { scrollTop })
  render(<PullIndicator area={{ current: area }} />)

  fireEvent.touchStart(area, { touches: [{ clientY: 100 }] })
  fireEvent.touchMove(area, { touches: [{ clientY: 100 + movedPx }] })
  expect(screen.queryByText('Puść aby odświeżyć!') !== null).toBe(asks)
  vi.advanceTimersByTime(heldMs)
  fireEvent.touchEnd(area)
  expect(reloadIfReachable).toHaveBeenCalledTimes(Number(reloads))
})

test('a finger that carries a card does not pull the page', () => {
  const area = document.createElement('main')
  const held = new AbortController()
  const listening = { capture: true, passive: false, signal: held.signal }
  document.body.append(area)
  document.addEventListener('touchmove', (event) => event.preventDefault(), listening)
  render(<PullIndicator area={{ current: area }} />)

  fireEvent.touchStart(area, { touches: [{ clientY: 100 }] })
  fireEvent.touchMove(area, { touches: [{ clientY: 600 }] })
  vi.advanceTimersByTime(500)
  fireEvent.touchEnd(area)
  expect(reloadIfReachable).not.toHaveBeenCalled()
  held.abort()
  area.remove()
})
