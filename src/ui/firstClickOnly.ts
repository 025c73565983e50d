import type { MouseEvent } from 'react'

const doubleTap = { ms: 500, px: 30 }

let last = { at: -Infinity, x: 0, y: 0 }

/** To a phone the second tap is a first one, when something else stands under the finger by then. */
function isSecondTap({ timeStamp: at, clientX: x, clientY: y }: MouseEvent): boolean {
  const isNear = Math.hypot(x - last.x, y - last.y) < doubleTap.px && at - last.at < doubleTap.ms
  last = { at, x, y }
  // The keyboard presses at no place.
  return isNear && x + y > 0
}

/**
 * For places where the next matter stands as soon as one is answered: the second click of a double click would answer
 * that one too, unread.
 */
export const firstClickOnly = {
  onClickCapture(event: MouseEvent) {
    // The options of a list that the first click has opened belong to this place, but lie over it.
    if (!event.currentTarget.contains(event.target as Node)) return
    if (isSecondTap(event) || event.detail > 1) event.stopPropagation()
  },
}
