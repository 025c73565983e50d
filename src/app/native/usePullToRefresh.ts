import { type RefObject, useEffect, useState } from 'react'
import { isNativeApp } from '@/platform/device'
import { reloadIfReachable } from '@/platform/missingCode'
import { holdsUnsavedText } from '@/ui/unsavedDraft'

const slackPx = 60
const stiffFrom = 200
export const reloadDistance = 80
/** Whoever flicks back to the top of a list has not asked for a reload. */
export const readingMs = 400

/** How far the page follows a finger that has moved down by so many pixels. */
function pullDistanceFor(movedPx: number): number {
  const distance = Math.max(0, movedPx - slackPx) * 0.35
  return distance < stiffFrom ? distance : stiffFrom + (distance - stiffFrom) * 0.2
}

/**
 * In a browser, the area pulled down from its top and held there reloads the page, as long as the server answers.
 * Gives the distance pulled.
 */
export function usePullToRefresh(area: RefObject<HTMLElement | null>): number {
  const [pullDistance, setPullDistance] = useState(0)

  useEffect(() => {
    const element = area.current
    if (!element || isNativeApp()) return
    const listening = new AbortController()
    const options = { passive: true, signal: listening.signal }
    let startY: number | null = null
    let distance = 0
    let farEnoughSince = Infinity

    function pullTo(next: number) {
      if (next <= reloadDistance) farEnoughSince = Infinity
      else if (distance <= reloadDistance) farEnoughSince = Date.now()
      distance = next
      setPullDistance(next)
    }

    function giveUp() {
      startY = null
      pullTo(0)
    }

    const start = ({ touches, target }: TouchEvent) => {
      // An iPhone reloads without a question, and typed text would be gone.
      const mayPull = touches.length === 1 && !isForItself(target) && !holdsUnsavedText()
      startY = mayPull ? touches[0].clientY : null
    }
    const move = ({ touches, defaultPrevented }: TouchEvent) => {
      if (defaultPrevented) giveUp()
      else if (startY !== null) pullTo(element.scrollTop > 0 ? 0 : pullDistanceFor(touches[0].clientY - startY))
    }
    const end = ({ type }: TouchEvent) => {
      if (type === 'touchend' && Date.now() - farEnoughSince >= readingMs) void reloadIfReachable()
      giveUp()
    }

    element.addEventListener('touchstart', start, options)
    element.addEventListener('touchmove', move, options)
    element.addEventListener('touchend', end, options)
    element.addEventListener('touchcancel', end, options)
    return () => listening.abort()
  }, [area])

  return pullDistance
}

/** A finger that draws, or scrolls something back to its top, is not pulling the page. */
function isForItself(target: EventTarget | null): boolean {
  if (!(target instanceof Element)) return false
  return target.scrollTop > 0 || getComputedStyle(target).touchAction === 'none' || isForItself(target.parentElement)
}
