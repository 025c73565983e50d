import { useEffect, useEffectEvent, useRef } from 'react'

/**
 * Gives the attributes of an area; its popovers count as inside. A press outside is reported when it ends, so that
 * what is under the pointer does not move away before it has had its click.
 */
export function usePressOutside(onPressOutside: () => void) {
  const beganOutside = useRef(false)
  const report = useEffectEvent(onPressOutside)

  useEffect(() => {
    const listening = new AbortController()
    const options = { capture: true, signal: listening.signal }
    addEventListener('mousedown', () => (beganOutside.current = true), options)
    // A click by the keyboard has no detail.
    addEventListener('click', ({ detail }) => detail > 0 && beganOutside.current && report(), options)
    return () => listening.abort()
  }, [])

  return { onMouseDownCapture: () => void (beganOutside.current = false) }
}
