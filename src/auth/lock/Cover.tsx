import { type ReactNode, useEffect, useEffectEvent, useLayoutEffect, useRef } from 'react'
import { createPortal } from 'react-dom'
import { classes } from '@/ui/classes'
import { useNewPlace } from '@/ui/strayTaps'

interface Props {
  label: string
  /** Hears every key before anything else on the page does. */
  onKey: (event: KeyboardEvent) => void
  className: string
  children: ReactNode
}

function raise(cover: HTMLDialogElement): void {
  cover.showModal()
  cover.focus()
}

/**
 * Lies over the whole page as the browser's own modal layer: all beneath it, also a window that opens later, is out of
 * reach for pointer, focus, search and screen readers. It goes only when it is no longer drawn.
 */
export function Cover({ label, onKey, className, children }: Props) {
  const frame = useRef<HTMLDialogElement>(null)
  const hearKey = useEffectEvent(onKey)
  useNewPlace()

  useLayoutEffect(() => {
    const cover = frame.current!
    const showing = new AbortController()
    raise(cover)
    // Browsers that do not know `closedby` close it at a second Escape, or at a phone's back gesture.
    cover.addEventListener('close', () => cover.open || raise(cover), { signal: showing.signal })
    return () => {
      showing.abort()
      // Closing gives the focus back to where the person was working.
      cover.close()
    }
  }, [])

  useEffect(() => {
    const listening = new AbortController()
    window.addEventListener('keydown', (event) => hearKey(event), { capture: true, signal: listening.signal })
    return () => listening.abort()
  }, [])

  return createPortal(
    <dialog
      ref={frame}
      tabIndex={-1}
      closedby="none"
      aria-label={label}
      // The kit's windows hide all around them from screen readers, except what carries this attribute.
      aria-live="off"
      onCancel={(event) => event.preventDefault()}
      className={classes(
        'fixed inset-0 size-full max-h-none max-w-none overflow-y-auto overscroll-contain text-text outline-none',
        className,
      )}
    >
      <div className="flex min-h-full flex-col items-center justify-center gap-4 px-4 py-6 text-center">{children}</div>
    </dialog>,
    document.body,
  )
}
