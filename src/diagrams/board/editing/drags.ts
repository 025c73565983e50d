// What each move of the pointer does to the selected elements.
import type { DiagramElement } from '@/core/records/diagrams'
import { type BoardEditor, type DiagramEditorState, show } from '../model/boardEditor'
import { anchorAt, centreOf, isConnector, type Point, turned } from '../model/boxes'
import { curvatureTowards, resolveConnector } from '../model/connectors'
import { elementBounds, handleSides, shapeAt, snapToNeighbours } from '../model/geometry'
import { moved } from './arrange'
import { selectedElements } from './selection'

/**
 * Sizes are font sizes; perPixel is the gain for one board unit of drag, so 10 units add 6.
 */
const fontRange = { least: 8, most: 120, perPixel: 0.6 }

/** One move of a drag to a point of the board. */
export function dragTo(editor: BoardEditor, point: Point): void {
  const { state } = editor
  const { sel, dragMode } = state
  // dox and doy hold the previous point, so each step covers only the way since the last move.
  // They are updated before any branch returns, or the same distance would count twice.
  const step = { x: point.x - state.dox, y: point.y - state.doy }
  state.dox = point.x
  state.doy = point.y
  // Comes before the check of sel, because a move works on the whole selection.
  if (dragMode === 'move') return moveSelected(state, step)
  if (!sel) return
  if (dragMode === 'rotate') {
    const centre = centreOf(elementBounds(sel, state.els))
    // An angle of 0 points right, but an unturned element has its top upwards. With the pointer
    // straight above the centre, atan2 gives -π/2 and the sum is 0.
    sel.rotation = Math.atan2(point.y - centre.y, point.x - centre.x) + Math.PI / 2
  } else if (dragMode === 'resize') {
    // Text changes its font size instead of its box. For the others the step is turned back by the
    // rotation, so it runs along the element's own sides.
    if (sel.type === 'text') resizeText(editor, sel, step)
    else resizeBox(sel, handleSides[state.resizeIdx], turned(step, { x: 0, y: 0 }, -(sel.rotation ?? 0)))
  } else if (dragMode === 'as' || dragMode === 'ae') {
    moveEnd(sel, dragMode, point, state.els)
  } else if (dragMode === 'curve') {
    const { start, end } = resolveConnector(sel, state.els)
    // Pulling this handle makes a curve of any connector. The element keeps the exact curvature
    // and the panel gets the rounded one: 12.4 is shown as 12.
    sel.routing = 'curve'
    sel.curvature = curvatureTowards(start, end, point)
    show(editor, { routing: 'curve', curvature: Math.round(sel.curvature) })
  } else if (dragMode === 'stepDrag') {
    const { start } = resolveConnector(sel, state.els)
    // Stored as a distance from the start, not as a place on the board: start.x 100 and a pointer
    // at 160 give 60.
    if (sel.stepDir === 'v') sel.stepOffsetY = point.y - start.y
    else sel.stepOffsetX = point.x - start.x
  }
}

function moveSelected(state: DiagramEditorState, step: Point): void {
  const selected = selectedElements(state)
  // Only a single element that is no connector goes on to the snapping below; everything else
  // moves by the plain step.
  if (selected.length !== 1 || isConnector(selected[0])) {
    for (const element of selected) moveOne(element, step)
    moveStrokesOn(selected, state, step)
    return
  }
  const [element] = selected
  const { x: fromX = 0, y: fromY = 0 } = element
  // Adds up where the pointer alone would have put the element. If steps were added to a snapped
  // position instead, small ones could be swallowed by the snap each time.
  state.dragRawX += step.x
  state.dragRawY += step.y
  element.x = state.dragRawX
  element.y = state.dragRawY
  state.snapGuides = element.type === 'text' ? null : snapToNeighbours(element, state.els, state.zoom)
  // Measured after snapToNeighbours has run, so the strokes go as far as the element really went.
  moveStrokesOn(selected, state, { x: element.x - fromX, y: element.y - fromY })
}

/** Of a connector, only the ends that hang on nothing. */
function moveOne(element: DiagramElement, { x, y }: Point): void {
  if (!isConnector(element)) return void moved(element, x, y)
  const { x1 = 0, y1 = 0, x2 = 0, y2 = 0 } = element
  if (!element.startShapeId) Object.assign(element, { x1: x1 + x, y1: y1 + y })
  if (!element.endShapeId) Object.assign(element, { x2: x2 + x, y2: y2 + y })
}

/** Pen strokes move with what they were drawn on, unless they move by themselves already. */
function moveStrokesOn(carriers: readonly DiagramElement[], { els }: DiagramEditorState, step: Point): void {
  const ids = new Set(carriers.map(({ id }) => id))
  for (const element of els) {
    // A selected stroke has been moved by moveOne already; without the last test a step of 5 would
    // shift it by 10.
    if (element.parentId && ids.has(element.parentId) && !carriers.includes(element)) moved(element, step.x, step.y)
  }
}

function resizeText(editor: BoardEditor, element: DiagramElement, step: Point): void {
  const { state } = editor
  const side = handleSides[state.resizeIdx]
  // Pulling outwards counts as growth: 10 to the right on an 'e' side, or 10 to the left on a 'w'
  // side, both give 10. Corners follow the horizontal movement only.
  const growth = side.includes('e') ? step.x : side.includes('w') ? -step.x : side === 's' ? step.y : -step.y
  // Unrounded, or a slow hand would never get anywhere.
  state.dragRawSize += growth * fontRange.perPixel
  // Only the shown size is limited, not the running one: at a raw 130 the text stays at 120 until
  // the pointer has come back far enough.
  element.fontSize = Math.max(fontRange.least, Math.min(fontRange.most, Math.round(state.dragRawSize)))
  show(editor, { fontSize: element.fontSize })
}

function resizeBox(element: DiagramElement, side: string, { x: u, y: v }: Point): void {
  const { x = 0, y = 0, w = 0, h = 0 } = element
  // Moves the edge and keeps the opposite one: y 100, h 50 and v 10 become y 110 and h 40, with
  // the bottom still at 150. A corner such as 'nw' passes two of these tests. Nothing here stops w
  // or h from going below zero.
  if (side.includes('n')) Object.assign(element, { y: y + v, h: h - v })
  if (side.includes('s')) element.h = h + v
  if (side.includes('w')) Object.assign(element, { x: x + u, w: w - u })
  if (side.includes('e')) element.w = w + u
}

function moveEnd(connector: DiagramElement, end: 'as' | 'ae', point: Point, elements: readonly DiagramElement[]): void {
  const otherId = end === 'as' ? connector.endShapeId : connector.startShapeId
  const target = shapeAt(point, elements, otherId)
  // Over no shape both become null, which detaches the end. The pointer's place is stored in
  // either case.
  const id = target?.id ?? null
  const anchor = target ? anchorAt(target, point) : null
  const place =
    end === 'as'
      ? { x1: point.x, y1: point.y, startShapeId: id, startAnchor: anchor }
      : { x2: point.x, y2: point.y, endShapeId: id, endAnchor: anchor }
  Object.assign(connector, place)
}
