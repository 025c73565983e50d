import type { FocusEvent } from 'react'
import { isPhoneWidth } from '@/platform/device'

const keyboardRiseMs = 300

/** A phone's keyboard covers the lower half of the screen once it has risen. */
export function keepAboveKeyboard({ currentTarget }: FocusEvent<HTMLElement>): void {
  if (!isPhoneWidth()) return
  setTimeout(() => currentTarget.scrollIntoView({ block: 'center', behavior: 'smooth' }), keyboardRiseMs)
}
