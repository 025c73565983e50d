import { useEffect, useEffectEvent } from 'react'

const openLayers: (() => void)[] = []

function tellTopLayer(event: KeyboardEvent) {
  if (event.key === 'Escape' && !event.defaultPrevented && !event.isComposing && !event.repeat) openLayers.at(-1)?.()
}

/**
 * Escape reaches only what was opened last: a question before its window, a window before the card under it.
 * An open menu or list of choices takes the key for itself before any of them.
 */
export function useEscape(onEscape: (() => void) | undefined, active = true): void {
  const escape = useEffectEvent(() => onEscape?.())

  useEffect(() => {
    if (!active) return
    const layer = () => escape()
    openLayers.push(layer)
    window.addEventListener('keydown', tellTopLayer)
    return () => void openLayers.splice(openLayers.indexOf(layer), 1)
  }, [active])
}

/** Does what Escape would, for the back button. False when nothing is open. */
export function escapeTopLayer(): boolean {
  const top = openLayers.at(-1)
  top?.()
  return top !== undefined
}
