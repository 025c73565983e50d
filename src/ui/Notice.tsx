import { type ReactNode, useSyncExternalStore } from 'react'
import { createPortal } from 'react-dom'

type Place = 'bottom' | 'chat'

const strips: Record<Place, HTMLElement | null> = { bottom: null, chat: null }
const listeners = new Set<() => void>()

function place(at: Place, strip: HTMLElement | null) {
  strips[at] = strip
  for (const notify of listeners) notify()
}

const refs = {
  bottom: (strip: HTMLElement | null) => place('bottom', strip),
  chat: (strip: HTMLElement | null) => place('chat', strip),
}

function subscribe(listener: () => void) {
  listeners.add(listener)
  return () => void listeners.delete(listener)
}

/**
 * Stands before the main area, in a column, and shows one notice: the newest. The area gets shorter by it, so nothing
 * ever lies over a button or moves under the pointer; only in a low window, which has no height to give, it lies over
 * the end of the page. The Tab key reaches it without going through a whole list.
 */
export function NoticeStrip() {
  return (
    <div
      ref={refs.bottom}
      className="notice-strip order-last flex max-h-1/2 flex-none flex-col items-center overflow-y-auto bg-surface px-3 pt-2 pb-[max(0.75rem,env(safe-area-inset-bottom))] empty:hidden low:pointer-events-none low:absolute low:inset-x-0 low:bottom-0 low:z-sticky low:bg-transparent low:*:pointer-events-auto"
    />
  )
}

/** Where the layout has the messenger's button. */
export function ChatPlace({ className = 'contents' }: { className?: string }) {
  return <div ref={refs.chat} className={className} />
}

/** The place of whatever stays in sight until it is closed: a bar, a card, a state of the connection. */
export function Notice({ at = 'bottom', children }: { at?: Place; children: ReactNode }) {
  const strip = useSyncExternalStore(subscribe, () => strips[at])
  return strip && createPortal(children, strip)
}
