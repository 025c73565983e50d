import { type ReactNode, useSyncExternalStore } from 'react'
import { createPortal } from 'react-dom'
import { classes } from './classes'

type Edge = 'top' | 'bottom' | 'corner'

const strips: Record<Edge, HTMLElement | null> = { top: null, bottom: null, corner: null }
const listeners = new Set<() => void>()

function place(edge: Edge, strip: HTMLElement | null) {
  strips[edge] = strip
  for (const notify of listeners) notify()
}

const refs = {
  top: (strip: HTMLElement | null) => place('top', strip),
  bottom: (strip: HTMLElement | null) => place('bottom', strip),
  corner: (strip: HTMLElement | null) => place('corner', strip),
}

function subscribe(listener: () => void) {
  listeners.add(listener)
  return () => void listeners.delete(listener)
}

/**
 * Stand before the main area, in a column. It gets shorter by what they hold, so nothing ever lies over a button.
 * The Tab key reaches them without going through a whole list.
 */
export function NoticeStrips() {
  const look = 'flex max-h-1/2 flex-none flex-col items-center gap-2 overflow-y-auto bg-surface px-3 empty:hidden'
  return (
    <>
      <div ref={refs.top} className={classes(look, 'pt-3 pb-2')} />
      {/* Lies over the free strip at the end of the main area. */}
      <div className="relative z-header order-last h-0 flex-none">
        <div
          ref={refs.corner}
          className="absolute right-4 bottom-[max(0.75rem,env(safe-area-inset-bottom))] flex items-center gap-2"
        />
      </div>
      <div
        ref={refs.bottom}
        className={classes(look, 'order-last pt-2 pb-[max(0.75rem,env(safe-area-inset-bottom))]')}
      />
    </>
  )
}

/** The place of whatever stays in sight until it is closed: a bar, a card, a state of the connection. */
export function Notice({ at, children }: { at: Edge; children: ReactNode }) {
  const strip = useSyncExternalStore(subscribe, () => strips[at])
  return strip && createPortal(children, strip)
}
