// A tap is meant for what stood there when the finger set out. It answers nothing that has come under it meanwhile.
import { useLayoutEffect } from 'react'

const doubleTap = { ms: 400, px: 30 }
/** A screen keyboard slides away when its field loses the focus, and the fingers still type for a moment. */
const lastLettersMs = 600
const typingMs = 1500

let changedAt = -Infinity
let renamedAt = -Infinity
let closedUntil = -Infinity
let typedAt = -Infinity
const nowhere = { x: -Infinity, y: -Infinity, at: -Infinity, pressed: null as Element | null }
let last = nowhere
let isPressed = false

/** The last thing that the person has done was to type, so he waits for no window. */
export function isTyping(): boolean {
  return performance.now() - typedAt < typingMs
}

function noteTyping(event: Event) {
  // A box that is ticked sends a plain event.
  if (event instanceof InputEvent) typedAt = event.timeStamp
}

function noteKey() {
  typedAt = -Infinity
  // Whoever closes with Escape and presses the next entry of a list has not pressed twice.
  last = nowhere
}

function dropIfStray(event: MouseEvent) {
  typedAt = -Infinity
  const { clientX: x, clientY: y, timeStamp: at } = event
  // Keys and the page's own `click()` press at no place; a label passes its click on to its field.
  const isTap = isPressed && x + y > 0
  isPressed = false
  if (!isTap) return
  const isNear = Math.hypot(x - last.x, y - last.y) < doubleTap.px
  const pressed = event.target instanceof Element ? event.target.closest('button, a, [role="button"]') : null
  // What stands there still, such as the button of the guide, was meant.
  const isNew = pressed === null || pressed !== last.pressed
  // Whoever has pressed something since has seen what came.
  const hasJustCome = (since: number) => last.at <= since && at - since < doubleTap.ms
  const isSecond = isNear && ((isNew && hasJustCome(changedAt)) || hasJustCome(renamedAt))
  last = { x, y, at: isSecond ? last.at : at, pressed }
  if (!isSecond && at > closedUntil) return
  event.preventDefault()
  event.stopImmediatePropagation()
}

if (globalThis.window) {
  addEventListener('pointerdown', () => void (isPressed = true), true)
  addEventListener('keydown', noteKey, true)
  addEventListener('input', noteTyping, true)
  addEventListener('click', dropIfStray, true)
}

/** For whatever comes and goes over a screen, or replaces it: with each new `place` something else lies under the finger. */
export function useNewPlace(place?: unknown): void {
  useLayoutEffect(() => {
    const note = () => void (changedAt = performance.now())
    note()
    return note
  }, [place])
}

/** For a wizard: with each step its buttons do something else. */
export function useNewStep(step: unknown): void {
  useLayoutEffect(() => {
    renamedAt = performance.now()
  }, [step])
}

/** For a window: one that comes by itself while somebody types takes no tap until he has seen it. */
export function useNewWindow(): void {
  useNewPlace()
  useLayoutEffect(() => {
    if (isTyping()) closedUntil = performance.now() + lastLettersMs
    return () => void (closedUntil = -Infinity)
  }, [])
}
