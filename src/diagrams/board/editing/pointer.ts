// A press, a move and a release of the one pointer that works on the board.
import type { DiagramElement } from '@/core/records/diagrams'
import { type BoardEditor, type DiagramEditorState, type DragMode, show } from '../model/boardEditor'
import { anchorAt, boundaryPoint, isConnector, normalizedBox, type Point } from '../model/boxes'
import { middleHandle, resolveConnector } from '../model/connectors'
import {
  elementBounds,
  handleSides,
  resizeHandlePoints,
  rotationHandlePoint,
  shapeAt,
  topmostAt,
} from '../model/geometry'
import { circlePoints, cumulativeLengths, distance, resamplePolyline } from '../model/polylines'
import { pushHistory } from './boardHistory'
import { dragTo } from './drags'
import { addConnector, addPenStroke, addShape, addText } from './newElements'
import {
  clearSelection,
  cursorOf,
  selectAll,
  selectedElements,
  selectElement,
  selectNothing,
  setTool,
} from './selection'
import { commitTextEditor, openTextEditor } from './textEditor'
import { screenToWorld } from './view'

const fingerReachPx = 18
/**
 * In board units, not pixels, and the drag has to be longer than this.
 */
const shortestGesture = 8
const laserSpacing = 5
const middleButton = 1

/**
 * What every gesture leaves behind when it ends or is abandoned. dragPoints is not among them
 * because moves push into that array, so each reset needs a new one.
 */
const idle = {
  isDown: false,
  dragMode: null,
  resizeIdx: -1,
  snapShape: null,
  hoverEl: null,
  snapGuides: null,
  currentDraw: null,
  currentLaser: null,
  drawingArrowStart: null,
} as const

/** A finger needs larger handles than a mouse. */
export function handleHitRadius({ touch, zoom }: DiagramEditorState, radius: number): number {
  // Dividing by the zoom keeps the reach the same on the screen. At zoom 2 a radius of 10 becomes
  // 5 board units for a mouse and 9 for a finger.
  return (touch ? Math.max(fingerReachPx, radius) : radius) / zoom
}

function hitAt(state: DiagramEditorState, point: Point): DiagramElement | undefined {
  return topmostAt(point, state.els, state.touch ? (state.zoom * 8) / fingerReachPx : state.zoom)
}

/**
 * Chooses the gesture from the tool and the button. Shapes and connectors are only begun here and
 * made on release, while a text is made at once. Whatever sets isDown is finished by
 * boardPointerUp.
 */
export function boardPointerDown(editor: BoardEditor, event: PointerEvent): void {
  event.preventDefault()
  show(editor, { contextMenu: null })
  // A press beside an open text only closes it. As isDown stays false, the move and release that
  // follow start nothing.
  if (editor.textEdit) return commitTextEditor(editor)

  const { state, canvas } = editor
  const { tool } = state
  const point = screenToWorld(editor, event)
  // ox and oy keep the press while mx and my follow the pointer. The release measures the gesture
  // from these, so they must be set before any tool takes over.
  Object.assign(state, { ox: point.x, oy: point.y, mx: point.x, my: point.y, dox: point.x, doy: point.y })
  // Comes before the middle button, so with these tools that button draws as well instead of
  // panning.
  if (tool === 'laser' || tool === 'p' || tool === 'm') {
    state.isDown = true
    if (tool === 'laser') state.currentLaser = [point]
    else state.currentDraw = [point]
    return editor.requestRedraw()
  }
  if (event.button === middleButton || tool === 'h') {
    canvas.style.cursor = 'grabbing'
    const { vpx, vpy } = state
    // Pixels of the window, since the board's own coordinates shift while it is panned. isDown is
    // left alone: panning has its own flag and makes no element.
    Object.assign(state, { isPanning: true, panSX: event.clientX, panSY: event.clientY, panVX: vpx, panVY: vpy })
    return
  }
  if (tool === 't') {
    const element = addText(editor, point)
    setTool(editor, 'v', true)
    state.multiSel = []
    selectElement(editor, element)
    editor.redraw()
    return openTextEditor(editor, element)
  }
  if (tool === 'a' || tool === 'l') startConnector(state, point)
  else if (tool === 'v') return pressWithSelectTool(editor, event, point)
  state.isDown = true
}

/** On a shape it starts at the outline. */
function startConnector(state: DiagramEditorState, point: Point): void {
  // The anchor comes from the pressed point, but the line begins on the outline. Overwriting ox
  // and oy makes the release measure and draw from there.
  const shape = shapeAt(point, state.els)
  const start = shape ? boundaryPoint(shape, point) : point
  state.drawingArrowStart = shape ? { startShapeId: shape.id, startAnchor: anchorAt(shape, point) } : null
  state.dragPoints = [start]
  Object.assign(state, { ox: start.x, oy: start.y, mx: start.x, my: start.y })
}

function pressWithSelectTool(editor: BoardEditor, event: PointerEvent, point: Point): void {
  const { state } = editor
  const hit = hitAt(state, point)
  // Adds the element to the selection or takes it out, and on empty ground keeps the selection.
  // Returning before isDown is set means no drag can follow.
  if (event.ctrlKey || event.metaKey) {
    if (hit) selectAll(editor, withOrWithout(selectedElements(state), hit))
    return editor.redraw()
  }
  state.isDown = true
  // Handles are tried before the element that was hit, because they can lie outside their own
  // element or above another one.
  const handle = state.sel && handleAt(state, state.sel, point)
  if (handle) {
    Object.assign(state, handle)
    // Resizing starts from this size; 16 stands in where the element has none.
    state.dragRawSize = state.sel?.fontSize ?? 16
    return editor.redraw()
  }
  // Pressing one of several selected elements keeps them all, so that they move together. Any
  // other press reduces the selection to what was hit.
  if (hit && state.multiSel.length > 1 && state.multiSel.includes(hit)) {
    state.dragMode = 'move'
    return editor.redraw()
  }
  selectNothing(editor)
  state.dragMode = hit ? 'move' : 'marquee'
  if (hit) {
    selectElement(editor, hit)
    // Elements without x and y, such as connectors with their x1 to y2, start from 0.
    Object.assign(state, { dragRawX: hit.x ?? 0, dragRawY: hit.y ?? 0 })
  }
  editor.redraw()
}

function withOrWithout(selected: DiagramElement[], element: DiagramElement): DiagramElement[] {
  return selected.includes(element) ? selected.filter((other) => other !== element) : [...selected, element]
}

/** What a press at this point takes hold of. */
function handleAt(
  state: DiagramEditorState,
  element: DiagramElement,
  point: Point,
): { dragMode: DragMode; resizeIdx?: number } | null {
  const reaches = (place: Point, radius: number) => distance(place, point) <= handleHitRadius(state, radius)
  if (isConnector(element)) {
    const connector = resolveConnector(element, state.els)
    // The ends go before the middle, so on a very short connector, where the handles overlap, the
    // start wins.
    if (reaches(connector.start, 10)) return { dragMode: 'as' }
    if (reaches(connector.end, 10)) return { dragMode: 'ae' }
    return reaches(middleHandle(connector), 10) ? { dragMode: connector.pts ? 'stepDrag' : 'curve' } : null
  }
  if (reaches(rotationHandlePoint(element, state.els, state.zoom), 8)) return { dragMode: 'rotate' }
  const resizeIdx = resizeHandlePoints(element, state.zoom).findIndex((place) => reaches(place, 6))
  if (resizeIdx < 0) return null
  // A box drawn from right to left has a negative width, and its left handle would pull the right
  // side. With x 100 and w -60 it becomes x 40 and w 60 before the drag begins. A text has no such
  // box.
  if (element.type !== 'text') Object.assign(element, normalizedBox(element))
  return { dragMode: 'resize', resizeIdx }
}

export function boardPointerMove(editor: BoardEditor, event: PointerEvent): void {
  const { state } = editor
  const point = screenToWorld(editor, event)
  state.mx = point.x
  state.my = point.y
  // Laser and pen collect their points in the same way; only the release treats them differently.
  const drawn = state.currentLaser ?? state.currentDraw

  if (state.isPanning) {
    // Always counted from where the panning began and not from the last move, so no rounding adds
    // up.
    state.vpx = state.panVX + (event.clientX - state.panSX)
    state.vpy = state.panVY + (event.clientY - state.panSY)
  } else if (drawn) {
    const [start] = drawn
    // With Shift, everything after the first point is replaced by a circle around it that reaches
    // to the pointer. The array is changed in place because the state holds the same one.
    if (event.shiftKey) drawn.splice(1, drawn.length, ...circlePoints(start, distance(start, point)))
    else drawn.push(point)
  } else if (!state.isDown) {
    return hover(editor, point)
  } else if (state.tool === 'a' || state.tool === 'l') {
    // The whole path is kept, as its form decides on release how the connector runs.
    state.dragPoints.push(point)
    // Leaves out the start shape just as addConnector does, so the shape marked during the drag is
    // the one that gets attached.
    state.snapShape = shapeAt(point, state.els, state.drawingArrowStart?.startShapeId) ?? null
  } else if (state.dragMode && state.dragMode !== 'marquee') {
    dragTo(editor, point)
  }
  editor.requestRedraw()
}

function hover(editor: BoardEditor, point: Point): void {
  const { state, canvas } = editor
  if (state.tool === 'a' || state.tool === 'l') {
    const shape = shapeAt(point, state.els) ?? null
    // Moving within the same shape, or over empty ground, costs no redraw.
    if (shape === state.hoverEl) return
    state.hoverEl = state.snapShape = shape
    return editor.requestRedraw()
  }
  if (state.tool === 'v') canvas.style.cursor = cursorAt(state, point)
}

function cursorAt({ sel, els, zoom }: DiagramEditorState, point: Point): string {
  const reaches = (place: Point, radius: number) => distance(place, point) <= radius / zoom
  if (sel && isConnector(sel)) {
    const { start, end } = resolveConnector(sel, els)
    // Away from both ends it falls through to the check at the bottom, so the line itself shows
    // the move cursor.
    if (reaches(start, 10) || reaches(end, 10)) return 'grab'
  } else if (sel) {
    const handle = resizeHandlePoints(sel, zoom).findIndex((place) => reaches(place, 6))
    // handleSides must list its sides in the order of resizeHandlePoints, as one index serves
    // both.
    if (handle >= 0) return `${handleSides[handle]}-resize`
  }
  return topmostAt(point, els, zoom) ? 'move' : 'default'
}

const shapeOfTool = { r: 'rect', d: 'diamond', e: 'ellipse' } as const

export function boardPointerUp(editor: BoardEditor, now = Date.now()): void {
  const { state, canvas } = editor
  // Taken out before anything below changes the tool or resets the gesture.
  const { tool, currentLaser, currentDraw, dragMode, isDown, ox, oy, mx, my } = state
  if (state.isPanning) {
    state.isPanning = false
    canvas.style.cursor = cursorOf(tool === 'h' ? 'h' : 'v')
  }
  // Panning, a new text and a press with Ctrl never set isDown, so they end here.
  if (!isDown) return
  const [from, to] = [
    { x: ox, y: oy },
    { x: mx, y: my },
  ]

  if (currentLaser) {
    if (currentLaser.length > 1) {
      const points = resamplePolyline(currentLaser, laserSpacing)
      const lengths = cumulativeLengths(points)
      // Laser strokes stay out of the elements and the history; they only carry the time from
      // which they fade.
      state.laserStrokes.push({ points, lengths, endTime: now, fadeMs: state.laserFadeMs })
    }
  } else if (currentDraw) {
    // A single point is no stroke and leaves no history step.
    if (currentDraw.length > 1) {
      addPenStroke(editor, currentDraw)
      pushHistory(editor)
    }
  } else if (dragMode === 'marquee') selectWithin(editor, from, to)
  else if (dragMode) pushHistory(editor)
  else if (distance(from, to) > shortestGesture) {
    // Only shape and connector tools get this far, since the select tool always sets a dragMode
    // and the pens have their own branches.
    const isLine = tool === 'a' || tool === 'l'
    const element = isLine
      ? addConnector(editor, tool === 'a' ? 'arrow' : 'l', from, to)
      : addShape(editor, shapeOfTool[tool as keyof typeof shapeOfTool], from, to)
    setTool(editor, 'v', true)
    state.multiSel = []
    selectElement(editor, element)
    pushHistory(editor)
  }
  Object.assign(state, idle, { dragPoints: [] })
  editor.redraw()
}

/** Elements that the frame only touches count too. */
function selectWithin(editor: BoardEditor, from: Point, to: Point): void {
  const { els } = editor.state
  const [left, right] = [Math.min(from.x, to.x), Math.max(from.x, to.x)]
  const [top, bottom] = [Math.min(from.y, to.y), Math.max(from.y, to.y)]
  const within = els.filter((element) => {
    const { x, y, w, h } = elementBounds(element, els)
    // Strict comparisons: an element that begins at 50 is not caught by a frame that ends at 50,
    // but an overlap of any size is enough.
    return x < right && x + w > left && y < bottom && y + h > top
  })
  selectAll(editor, within)
}

/** For a gesture that turns out to be something else. */
export function abandonGesture(editor: BoardEditor): void {
  const { state } = editor
  // Read before the reset wipes them. A move or resize has already changed the elements and needs
  // its history step, while an unfinished stroke, shape or frame is simply dropped.
  const { isDown, dragMode } = state
  Object.assign(state, idle, { isPanning: false, activePointer: null, dragPoints: [] })
  if (isDown && dragMode && dragMode !== 'marquee') pushHistory(editor)
  editor.redraw()
}

export function showContextMenu(editor: BoardEditor, event: MouseEvent): void {
  event.preventDefault()
  const { state } = editor
  const hit = topmostAt(screenToWorld(editor, event), state.els, state.zoom)
  const hasSeveral = state.multiSel.length > 1
  // Outside a group the menu's target becomes the only selection. On one of several selected
  // elements, or on empty ground with several selected, the group stays and the menu applies to
  // it.
  if (hit && !(hasSeveral && state.multiSel.includes(hit))) {
    state.multiSel = []
    selectElement(editor, hit)
  } else if (!hit && !hasSeveral) clearSelection(editor)
  editor.redraw()
  show(editor, { contextMenu: { x: event.clientX, y: event.clientY, hasTarget: !!hit || hasSeveral } })
}
