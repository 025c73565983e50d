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
  let shown: HTMLElement | undefined

  function measure() {
    const element = document.getElementById(id)
    const { left = 0, top = 0, width = 0, height = 0 } = element?.getBoundingClientRect() ?? {}
    if (!element || width + height === 0) {
      window.dispatchEvent(new CustomEvent(showInMenuEvent, { detail: id }))
      return onBox(null)
    }
    if (element !== shown && !isInSight(element)) element.scrollIntoView({ behavior: 'smooth', block: 'center' })
    shown = element
    onBox(element.closest('[aria-hidden=true]') ? null : { left, top, width, height })
  }

  const timer = setInterval(measure, guideTickMs)
  window.addEventListener('resize', measure)
  window.addEventListener('scroll', measure, true)
  measure()
  return () => {
    clearInterval(timer)
    window.removeEventListener('resize', measure)
    window.removeEventListener('scroll', measure, true)
    onBox(null)
  }
}

/** Being inside the window is not enough: a sticky bar may lie over it. */
function isInSight(element: HTMLElement): boolean {
  const { left, width, top, bottom } = element.getBoundingClientRect()
  return [top + 2, bottom - 2].every((y) => element.contains(document.elementFromPoint(left + width / 2, y)))
}
