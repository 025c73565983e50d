import type { MouseEvent } from 'react'

/**
 * For places where the next matter stands as soon as one is answered: the second click of a double click would answer
 * that one too, unread.
 */
export const firstClickOnly = {
  onClickCapture(event: MouseEvent) {
    if (event.detail > 1) event.stopPropagation()
  },
}
