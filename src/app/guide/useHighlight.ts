import { useEffect, useState } from 'react'
import { showInMenuEvent } from '../menu/useMenuGroups'
import { useByValue } from '../state/useByValue'
import type { Box } from './panelPlace'
import { guideTickMs } from './playStep'

/** Brings the element into sight and follows it. Null while it is missing or lies under a window. */
export function useHighlight(targetId: string | undefined): Box | null {
  const [box, setBox] = useState<Box | null>(null)

  useEffect(() => (targetId ? followElement(targetId, setBox) : undefined), [targetId])

  return useByValue(box)
}

function followElement(id: string, onBox: (box: Box | null) => void): () => void {
  function measure() {
    const element = document.getElementById(id)
    const { left = 0, top = 0, width = 0, height = 0 } = element?.getBoundingClientRect() ?? {}
    if (!element || width + height === 0) {
      window.dispatchEvent(new CustomEvent(showInMenuEvent, { detail: id }))
      return onBox(null)
    }
    onBox(element.closest('[aria-hidden=true]') ? null : { left, top, width, height })
  }

  const stopSteering = keepInSight(id)
  const timer = setInterval(measure, guideTickMs)
  window.addEventListener('resize', measure)
  window.addEventListener('scroll', measure, true)
  measure()
  return () => {
    stopSteering()
    clearInterval(timer)
    window.removeEventListener('resize', measure)
    window.removeEventListener('scroll', measure, true)
    onBox(null)
  }
}

/**
 * One scroll is not enough: a card that is still loading, or the list's own scroll to it, can carry the element away
 * again. So it is fetched back whenever it has come to rest out of sight, until the person takes over.
 */
function keepInSight(id: string): () => void {
  let lastTop: number | undefined

  function steer() {
    const element = document.getElementById(id)
    const top = element?.getBoundingClientRect().top
    const isAtRest = lastTop === undefined || top === lastTop
    lastTop = top
    if (element && isAtRest && !isInSight(element)) element.scrollIntoView({ behavior: 'smooth', block: 'center' })
  }

  const timer = setInterval(steer, guideTickMs)
  const steering = new AbortController()
  const stop = () => {
    clearInterval(timer)
    steering.abort()
  }
  for (const input of ['wheel', 'pointerdown', 'keydown']) {
    window.addEventListener(input, () => lastTop !== undefined && stop(), { capture: true, signal: steering.signal })
  }
  steer()
  return stop
}

/** Being inside the window is not enough: a sticky bar may lie over it. */
function isInSight(element: HTMLElement): boolean {
  const { left, width, top, bottom } = element.getBoundingClientRect()
  return [top + 2, bottom - 2].every((y) => element.contains(document.elementFromPoint(left + width / 2, y)))
}
