import type { FocusEvent } from 'react'
import { hasScreenKeyboard } from '@/platform/device'

const keyboardRiseMs = 300

/** A keyboard on the screen covers the lower half of the screen once it has risen. */
export function keepAboveKeyboard({ currentTarget }: FocusEvent<HTMLElement>): void {
  if (!hasScreenKeyboard()) return
  setTimeout(() => currentTarget.scrollIntoView({ block: 'center', behavior: 'smooth' }), keyboardRiseMs)
}
