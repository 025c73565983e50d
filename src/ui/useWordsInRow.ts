import { useEffect, useEffectEvent } from 'react'
import { giveBack } from './lostTexts'

/** So long after a press a row may still go because of it. */
const ownEndMs = 1000

let pressedAt = -Infinity

function notePress(event: Event): void {
  const { target } = event
  const isTyping =
    event instanceof KeyboardEvent &&
    event.key !== 'Enter' &&
    event.key !== 'Escape' &&
    target instanceof Element &&
    target.matches('input, textarea')
  if (!isTyping) pressedAt = event.timeStamp
}

/**
 * For a form in the row of a matter that others can settle or take away, and for a window of a client's card: it then goes
 * while he is writing in it, and he gets his words back. `isSending`: they are on their way, and the row goes because of them.
 */
export function useWordsInRow(about: string, text: string, isSending: boolean): void {
  const giveBackUnlessDone = useEffectEvent(() => {
    if (!isSending && performance.now() - pressedAt > ownEndMs) giveBack(about, text)
  })
  useEffect(() => {
    for (const kind of ['pointerdown', 'keydown']) addEventListener(kind, notePress, true)
    return () => giveBackUnlessDone()
  }, [])
}
