import { type ReactNode, useSyncExternalStore } from 'react'
import { classes } from './classes'
import { keepFocus } from './keptFocus'

/** Below it the `narrow:` classes hold. Larger letters need more room. */
const narrowRem = 42
const narrowPx =
  narrowRem *
  (typeof document === 'object' ? parseFloat(getComputedStyle(document.documentElement).fontSize) || 16 : 16)

let isNarrow = typeof innerWidth === 'number' && innerWidth < narrowPx
const listeners = new Set<() => void>()

function watchWidth(area: HTMLElement) {
  const observer = new ResizeObserver(([{ contentRect }]) => {
    if (contentRect.width < narrowPx === isNarrow) return
    isNarrow = !isNarrow
    for (const notify of listeners) notify()
  })
  observer.observe(area)
  return () => observer.disconnect()
}

function watch(area: HTMLElement | null) {
  if (!area || typeof ResizeObserver === 'undefined') return
  const stops = [watchWidth(area), keepFocus(area)]
  return () => stops.forEach((stop) => stop())
}

/** The room of the screens, by whose width they are laid out. There is one at a time. */
export function Area({ className, children }: { className?: string; children: ReactNode }) {
  return (
    <div ref={watch} className={classes('@container/area', className)}>
      {children}
    </div>
  )
}

function subscribe(listener: () => void) {
  listeners.add(listener)
  return () => void listeners.delete(listener)
}

/** For what differs in content where there is little room. For looks alone use the `narrow:` classes. */
export function useIsNarrow(): boolean {
  return useSyncExternalStore(subscribe, () => isNarrow)
}
