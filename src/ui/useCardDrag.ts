import { type KeyboardEvent, type PointerEvent as PressEvent, useEffect, useRef, useState } from 'react'
import { useEscape } from './useEscape'

/** A mouse lifts a card by moving this far. A finger that does so before it has rested is scrolling. */
const slackPx = 6
const fingerRestMs = 300
const edgePx = 48
const edgeScroll = { px: 10, everyMs: 16 }

export interface Drag<Card> {
  card: Card
  /** The place that it would be dropped on. */
  over: string | null
  /** Where the pointer is; missing when the keyboard moves the card. */
  at?: { x: number; y: number }
}

interface Board<Card> {
  placeOf: (card: Card) => string | undefined
  /** Where an arrow key leads from a place; nothing when it leads nowhere. */
  placeBeside: (place: string, arrow: string) => string | undefined
  onDrop: (card: Card, place: string) => void
}

/** Moves cards by mouse, finger and keyboard. Whatever names a place in `data-drop` takes a drop. */
export function useCardDrag<Card>({ placeOf, placeBeside, onDrop }: Board<Card>) {
  const [drag, setDrag] = useState<Drag<Card> | null>(null)
  const press = useRef<{ isLifted: boolean; listeners: AbortController } | null>(null)

  function cancel() {
    press.current?.listeners.abort()
    press.current = null
    setDrag(null)
  }

  function drop(card: Card, place: string | null) {
    cancel()
    if (place && place !== placeOf(card)) onDrop(card, place)
  }

  useEscape(cancel, drag !== null)

  useEffect(() => {
    // The browser lets a touch be kept from scrolling only by a listener that was there before it began. It comes
    // first, so that the area around hears that this finger is taken.
    const holdStill = (event: TouchEvent) => press.current?.isLifted && event.preventDefault()
    document.addEventListener('touchmove', holdStill, { passive: false, capture: true })
    return () => {
      document.removeEventListener('touchmove', holdStill, { capture: true })
      press.current?.listeners.abort()
    }
  }, [])

  function onPointerDown(card: Card, down: PressEvent) {
    if (down.button !== 0 || (down.target as Element).closest('button')) return
    cancel()
    const isFinger = down.pointerType === 'touch'
    const own = {
      isLifted: false,
      over: null as string | null,
      at: { clientX: 0, clientY: 0 },
      listeners: new AbortController(),
    }
    const { signal } = own.listeners
    press.current = own

    function carry({ clientX: x, clientY: y }: typeof own.at) {
      if (signal.aborted) return
      own.isLifted = true
      own.at = { clientX: x, clientY: y }
      const target = targetAt(x, y)
      own.over = target?.dataset.drop ?? null
      if (x > innerWidth - edgePx || x < edgePx)
        target?.scrollIntoView({ block: 'nearest', inline: 'center', behavior: 'smooth' })
      setDrag({ card, over: own.over, at: { x, y } })
    }
    function move(event: PointerEvent) {
      const hasLeft = Math.hypot(event.clientX - down.clientX, event.clientY - down.clientY) > slackPx
      if (own.isLifted || (hasLeft && !isFinger)) carry(event)
      else if (hasLeft) cancel()
    }
    function release() {
      if (own.isLifted) swallowClick()
      drop(card, own.over)
    }

    const area = down.currentTarget.closest('main')
    const scrolling = setInterval(
      () => own.isLifted && area && scrollAtEdge(area, own.at.clientY) && carry(own.at),
      edgeScroll.everyMs,
    )
    signal.addEventListener('abort', () => clearInterval(scrolling))

    if (isFinger) setTimeout(carry, fingerRestMs, down)
    window.addEventListener('pointermove', move, { signal })
    window.addEventListener('pointerup', release, { signal })
    window.addEventListener('pointercancel', cancel, { signal })
    window.addEventListener('contextmenu', (event) => event.preventDefault(), { signal })
  }

  /** Space lifts and drops, the arrows choose the place. True when the key was one of these. */
  function onKeyDown(card: Card, { key }: KeyboardEvent): boolean {
    if (drag?.over && key.startsWith('Arrow')) {
      setDrag({ card, over: placeBeside(drag.over, key) ?? drag.over })
    } else if (drag && (key === ' ' || key === 'Enter')) {
      drop(card, drag.over)
    } else if (key === ' ') {
      setDrag({ card, over: placeOf(card) ?? null })
    } else {
      return false
    }
    return true
  }

  return { drag, onPointerDown, onKeyDown, onBlur: () => !press.current && cancel() }
}

function targetAt(x: number, y: number): HTMLElement | null {
  return document.elementFromPoint(x, y)?.closest('[data-drop]') ?? null
}

/** A card held at the top or the bottom of the screen brings what lies beyond into reach. True when it did. */
function scrollAtEdge(area: Element, y: number): boolean {
  const before = area.scrollTop
  const { top, bottom } = area.getBoundingClientRect()
  if (y < top + edgePx) area.scrollBy(0, -edgeScroll.px)
  else if (y > bottom - edgePx) area.scrollBy(0, edgeScroll.px)
  return area.scrollTop !== before
}

/** Letting go over the card itself is a click to the browser. */
function swallowClick(): void {
  const swallow = (event: Event) => event.stopPropagation()
  window.addEventListener('click', swallow, { capture: true, signal: AbortSignal.timeout(0) })
}
