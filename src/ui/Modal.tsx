import { Dialog as Base } from '@base-ui/react/dialog'
import { type ComponentProps, useRef, useState } from 'react'
import { classes } from './classes'
import { FieldContext } from './fieldTies'
import { useEscape } from './useEscape'

interface Props extends Omit<ComponentProps<'div'>, 'ref'> {
  /** Escape or a press on the veil. Without it both do nothing. */
  onDismiss?: () => void
  /** A press on the veil does nothing; Escape still dismisses. */
  ignoresVeil?: boolean
  /** The layer of the veil and the place of the window on it. */
  veilClassName: string
  /** Where the focus starts; on the window itself when there is no such element. */
  firstFocus?: (window: HTMLElement) => HTMLElement | null
}

const canTakeFocus = (element: Element) => element.checkVisibility?.({ visibilityProperty: true }) !== false

/** Back to where the window was opened from; when that has gone or is hidden, to what held it, and never to nowhere. */
function placeAfter(opener: Element | null): HTMLElement | false {
  let place = opener?.isConnected ? opener : null
  while (place && !canTakeFocus(place)) place = place.parentElement?.closest('[tabindex]') ?? null
  if (place instanceof HTMLElement && place !== document.body) return place
  document.querySelector<HTMLElement>('main[tabindex]')?.focus({ preventScroll: true })
  return false
}

/** What all windows share: the veil, the focus that stays inside and returns, and their turn at the Escape key. */
export function Modal({ onDismiss, ignoresVeil, veilClassName, firstFocus, children, ...popup }: Props) {
  const frame = useRef<HTMLDivElement>(null)
  const [opener] = useState(() => document.activeElement)
  useEscape(onDismiss)

  function handleCloseRequest(_open: boolean, request: Base.Root.ChangeEventDetails) {
    request.cancel()
    // Base UI orders only windows that are nested in each other; `useEscape` knows them all.
    if (request.reason === 'escape-key') request.allowPropagation()
    else if (request.reason === 'outside-press' && !ignoresVeil) onDismiss?.()
  }

  function initialFocus() {
    const element = frame.current
    if (!element || element.contains(document.activeElement)) return false
    return firstFocus?.(element) ?? element
  }

  return (
    <Base.Root open onOpenChange={handleCloseRequest}>
      <Base.Portal>
        <Base.Viewport className={classes('fixed inset-0 flex animate-appear bg-veil', veilClassName)}>
          <Base.Popup {...popup} ref={frame} initialFocus={initialFocus} finalFocus={() => placeAfter(opener)}>
            <FieldContext value={null}>{children}</FieldContext>
          </Base.Popup>
        </Base.Viewport>
      </Base.Portal>
    </Base.Root>
  )
}
