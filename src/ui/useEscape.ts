import { useEffect, useEffectEvent } from 'react'

interface Layer {
  escape: () => void
  back: () => void
}

const openLayers: Layer[] = []

function tellTopLayer(event: KeyboardEvent) {
  if (event.key === 'Escape' && !event.defaultPrevented && !event.isComposing && !event.repeat)
    openLayers.at(-1)?.escape()
}

/**
 * Escape reaches only what was opened last: a question before its window, a window before the card under it.
 * The back button does the same, or `onBack`. An open menu or list of choices takes the key for itself before any of them.
 */
export function useEscape(onEscape: (() => void) | undefined, active = true, onBack = onEscape): void {
  const escape = useEffectEvent(() => onEscape?.())
  const back = useEffectEvent(() => onBack?.())

  useEffect(() => {
    if (!active) return
    const layer = { escape: () => escape(), back: () => back() }
    openLayers.push(layer)
    window.addEventListener('keydown', tellTopLayer)
    return () => void openLayers.splice(openLayers.indexOf(layer), 1)
  }, [active])
}

/** One step of the back button. False when nothing is open. */
export function escapeTopLayer(): boolean {
  const top = openLayers.at(-1)
  top?.back()
  return top !== undefined
}
