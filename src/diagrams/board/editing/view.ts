/*
 * Converts points between the window, the canvas and the board, and changes which part of the
 * board is seen. Window points are first scaled to the canvas by `canvasPoint`, then
 * `screenToWorld` takes off the offset and divides by the zoom. Wheel, buttons, pinch and the
 * fitting functions all work out a zoom and an offset and hand them to `setView`, which stores
 * them, updates the percentage shown and asks for a frame. `fitCanvas` stands apart: it sets the
 * size of the canvas and leaves zoom and offset alone.
 */
import { type BoardEditor, type DiagramEditorState, show } from '../model/boardEditor'
import { type Box, boxAround, centreOf, grown, isConnector, normalizedBox, type Point } from '../model/boxes'
import { elementBounds } from '../model/geometry'
import { selectedElements } from './selection'

const clamp = (value: number, least: number, most: number) => Math.min(most, Math.max(least, value))
const zoomRange = [0.1, 5] as const
/**
 * In board units, as it is added to the box before the zoom is worked out.
 */
const margin = 60

export type ClientPoint = Pick<MouseEvent, 'clientX' | 'clientY'>

/** A place in the window as a point of the canvas. */
export function canvasPoint({ canvas, state }: BoardEditor, { clientX, clientY }: ClientPoint): Point {
  const { left, top, width, height } = canvas.getBoundingClientRect()
  // A canvas that is not laid out measures 0; dividing by 1 instead keeps the result finite.
  return { x: (clientX - left) * (state.CW / (width || 1)), y: (clientY - top) * (state.CH / (height || 1)) }
}

export function screenToWorld(editor: BoardEditor, event: ClientPoint): Point {
  const { vpx, vpy, zoom } = editor.state
  const { x, y } = canvasPoint(editor, event)
  // The reverse of `worldToScreen`: with zoom 2 and `vpx` 100, canvas x 300 is board x 100, and
  // 100 * 2 + 100 leads back to 300.
  return { x: (x - vpx) / zoom, y: (y - vpy) / zoom }
}

export function worldToScreen({ vpx, vpy, zoom }: DiagramEditorState, { x, y }: Point): Point {
  return { x: x * zoom + vpx, y: y * zoom + vpy }
}

export function centreOfView({ CW, CH, vpx, vpy, zoom }: DiagramEditorState): Point {
  return { x: (CW / 2 - vpx) / zoom, y: (CH / 2 - vpy) / zoom }
}

function setView(editor: BoardEditor, zoom: number, offset: Point): void {
  Object.assign(editor.state, { zoom, vpx: offset.x, vpy: offset.y })
  show(editor, { zoomPercent: Math.round(zoom * 100) })
  // Views change many times during one pinch or turn of the wheel, so they wait for the next frame
  // instead of drawing at once.
  editor.requestRedraw()
}

/** The point of the board that lay under `from` comes to lie under `to`. */
export function zoomBetween(
  editor: BoardEditor,
  before: Pick<DiagramEditorState, 'zoom' | 'vpx' | 'vpy'>,
  factor: number,
  from: Point,
  to = from,
): void {
  const zoom = clamp(before.zoom * factor, ...zoomRange)
  // Taken from the clamped zoom, not from `factor`, or the point would drift at the limits. Zoom 4
  // times 1.5 is held at 5, so the scale is 1.25; with `vpx` 0 and both points at x 100, the
  // offset becomes -25, and board x 25 still shows at 25 * 5 - 25 = 100.
  const scale = zoom / before.zoom
  setView(editor, zoom, { x: to.x - (from.x - before.vpx) * scale, y: to.y - (from.y - before.vpy) * scale })
}

export function wheelZoom(editor: BoardEditor, event: WheelEvent): void {
  // Keeps the page from scrolling along with the zoom.
  event.preventDefault()
  zoomBetween(editor, editor.state, event.deltaY > 0 ? 0.88 : 1.12, canvasPoint(editor, event))
}

export function stepZoom(editor: BoardEditor, delta: number): void {
  const { zoom, CW, CH } = editor.state
  // `delta` is added to the zoom, while `zoomBetween` multiplies, hence the quotient: 2 plus 0.5
  // is passed on as 1.25.
  const next = clamp(zoom + delta, ...zoomRange)
  zoomBetween(editor, editor.state, next / zoom, { x: CW / 2, y: CH / 2 })
}

function showBox(editor: BoardEditor, box: Box, [least, most]: [number, number]): void {
  const { CW, CH } = editor.state
  // The tighter direction decides: a 400 by 100 box on an 800 by 500 canvas allows 2 and 5, so 2
  // is taken. A very large box can still reach beyond the canvas, as the zoom does not go below
  // `least`.
  const zoom = clamp(Math.min(CW / box.w, CH / box.h), least, most)
  const centre = centreOf(box)
  setView(editor, zoom, { x: CW / 2 - centre.x * zoom, y: CH / 2 - centre.y * zoom })
}

/**
 * Two opposite corners are enough for `boxAround`.
 */
const cornersOf = ({ x, y, w, h }: Box): Point[] => [
  { x, y },
  { x: x + w, y: y + h },
]

export function fitToContent(editor: BoardEditor): void {
  const { els } = editor.state
  // Without elements `boxAround` would give infinite numbers, so the view goes back to its start.
  if (els.length === 0) return setView(editor, 1, { x: 0, y: 0 })
  const corners = els.flatMap((element) => {
    if (!isConnector(element)) return cornersOf(normalizedBox(element))
    const { x1 = 0, y1 = 0, x2 = 0, y2 = 0 } = element
    return [
      { x: x1, y: y1 },
      { x: x2, y: y2 },
    ]
  })
  showBox(editor, grown(boxAround(corners), margin), [0.2, 2])
}

export function zoomToSelection(editor: BoardEditor): void {
  const { state } = editor
  const selected = selectedElements(state)
  if (selected.length === 0) return
  const box = boxAround(selected.flatMap((element) => cornersOf(elementBounds(element, state.els))))
  showBox(editor, grown(box, margin), [0.2, 3])
}

/** Fills the room that the page gives it. */
export function fitCanvas(editor: BoardEditor, room: HTMLElement, ratio: number): void {
  const { state, canvas } = editor
  // A room without a size, such as a hidden one, gets the same 800 by 500 as a new editor state.
  state.CW = room.clientWidth || 800
  state.CH = room.clientHeight || 500
  // The canvas holds `ratio` pixels for each CSS pixel: 800 at ratio 2 is 1600 pixels shown 800
  // wide. Setting the size wipes the canvas, which is why it is redrawn at once.
  canvas.width = Math.round(state.CW * ratio)
  canvas.height = Math.round(state.CH * ratio)
  canvas.style.width = `${state.CW}px`
  canvas.style.height = `${state.CH}px`
  editor.redraw()
}
