// Which pointer works on the board, and what two fingers do.
import type { BoardEditor } from '../model/boardEditor'
import type { Point } from '../model/boxes'
import { distance, middleOf } from '../model/polylines'
import { abandonGesture, boardPointerDown, boardPointerMove, boardPointerUp } from './pointer'
import { boardDoubleClick } from './textEditor'
import { canvasPoint, zoomBetween } from './view'

const rightButton = 2
/**
 * The second tap must come less than 350 ms after the first and less than 24 window pixels away
 * from it.
 */
const doubleTap = { ms: 350, px: 24 }

const placeOf = ({ clientX, clientY }: PointerEvent): Point => ({ x: clientX, y: clientY })

export function pointerDown(editor: BoardEditor, event: PointerEvent): void {
  const { state, canvas } = editor
  if (event.button === rightButton) return
  state.touch = event.pointerType !== 'mouse'
  if (event.pointerType === 'touch') {
    // Only touches are entered here, so a mouse or pen never counts as one of the two fingers.
    state.pointers.set(event.pointerId, placeOf(event))
    if (state.pointers.size === 2) {
      event.preventDefault()
      return beginPinch(editor)
    }
  }
  // One pointer works at a time; a third finger, or a second pointer during a gesture, is ignored.
  if (state.pointers.size > 2 || state.pinch || state.activePointer !== null) return
  try {
    canvas.setPointerCapture(event.pointerId)
  } catch {
    // The window hears of the release too.
  }
  state.activePointer = event.pointerId
  boardPointerDown(editor, event)
}

export function pointerMove(editor: BoardEditor, event: PointerEvent): void {
  const { state } = editor
  // Updated before the pinch is applied, which reads the finger positions from this map.
  if (state.pointers.has(event.pointerId)) state.pointers.set(event.pointerId, placeOf(event))
  if (state.pinch) {
    if (state.pointers.size >= 2) applyPinch(editor)
    return
  }
  // A mouse or pen that is not pressed still passes its moves on; a touch does so only as the
  // active pointer.
  const isHovering = state.activePointer === null && event.pointerType !== 'touch'
  if (state.activePointer === event.pointerId || isHovering) boardPointerMove(editor, event)
}

/** Also for a pointer that was cancelled. */
export function pointerUp(editor: BoardEditor, event: PointerEvent, now = Date.now()): void {
  const { state } = editor
  // `leavesPinch` has to be called first because it also takes the pointer out of the map. A
  // finger lifted from a pinch must not count as a tap.
  if (leavesPinch(editor, event) || event.pointerId !== state.activePointer) return
  state.activePointer = null
  boardPointerUp(editor, now)

  const at = placeOf(event)
  const { lastTap } = state
  // Taken out before the check, so a tap that completes a pair is not kept and a third one starts
  // anew.
  state.lastTap = null
  if (event.pointerType !== 'touch' || event.type !== 'pointerup') return
  // With a first tap at 1000, one at 1300 and 10 pixels away makes a pair; at 1350 it is too late
  // and becomes the first tap of the next pair.
  if (lastTap && now - lastTap.time < doubleTap.ms && distance(lastTap.at, at) < doubleTap.px) {
    state.lastTouchDbl = now
    boardDoubleClick(editor, { clientX: at.x, clientY: at.y })
  } else state.lastTap = { time: now, at }
}

/** Outside of the canvas, where a captured pointer should not get. */
export function pointerUpInWindow(editor: BoardEditor, event: PointerEvent): void {
  const { state } = editor
  // Acts only if a press or a pan is still under way when the release arrives.
  if (leavesPinch(editor, event) || !(state.isDown || state.isPanning)) return
  state.activePointer = null
  boardPointerUp(editor)
}

/**
 * Answers whether a pinch was on before this pointer left. The first of two fingers to lift ends
 * the pinch and gets true, the second gets false.
 */
function leavesPinch({ state }: BoardEditor, event: PointerEvent): boolean {
  const isPinching = state.pinch !== null
  state.pointers.delete(event.pointerId)
  if (state.pointers.size < 2) state.pinch = null
  return isPinching
}

function fingersOf(editor: BoardEditor) {
  // Needs at least two pointers in the map. It keeps the order in which they came down, so a third
  // finger does not change the pair.
  const [first, second] = editor.state.pointers.values()
  const middle = middleOf(first, second)
  // The distance later serves as a divisor, so two fingers on the same spot count as 1 apart.
  return { d: distance(first, second) || 1, middle: canvasPoint(editor, { clientX: middle.x, clientY: middle.y }) }
}

function beginPinch(editor: BoardEditor): void {
  abandonGesture(editor)
  const { zoom, vpx, vpy } = editor.state
  // The view at the start is kept, and each move is worked out from it rather than from the
  // previous move, so rounding errors do not add up.
  editor.state.pinch = { ...fingersOf(editor), zoom, vpx, vpy }
}

function applyPinch(editor: BoardEditor): void {
  const { pinch } = editor.state
  if (!pinch) return
  const { d, middle } = fingersOf(editor)
  // Fingers that go from 100 to 150 apart give 1.5 times the starting zoom. As the old middle
  // comes to lie under the new one, moving both fingers also pans.
  zoomBetween(editor, pinch, d / pinch.d, pinch.middle, middle)
}
