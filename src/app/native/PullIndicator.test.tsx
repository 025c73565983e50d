import { fireEvent, render, screen } from '@testing-library/react'
import { afterEach, expect, test, vi } from 'vitest'
import { PullIndicator } from './PullIndicator'

afterEach(() => vi.unstubAllGlobals())

test.each([
  { movedPx: 59, scrollTop: 0, reloads: false },
  { movedPx: 288, scrollTop: 0, reloads: false },
  { movedPx: 292, scrollTop: 0, reloads: true },
  { movedPx: 400, scrollTop: 30, reloads: false },
])('a pull of $movedPx px from $scrollTop px down reloads: $reloads', ({ movedPx, scrollTop, reloads }) => {
  const reload = vi.fn()
  vi.stubGlobal('location', { reload })
  const area = Object.assign(document.createElement('main'), { scrollTop })
  render(<PullIndicator area={{ current: area }} />)

  fireEvent.touchStart(area, { touches: [{ clientY: 100 }] })
  fireEvent.touchMove(area, { touches: [{ clientY: 100 + movedPx }] })
  expect(screen.queryByText('Puść aby odświeżyć!') !== null).toBe(reloads)
  fireEvent.touchEnd(area)
  expect(reload).toHaveBeenCalledTimes(Number(reloads))
})
