/*
 * Draws a whole frame of the board: ground and grid first, then the elements, then highlight,
 * selection marks, gesture preview and laser above them, and a watermark in export mode. Ground,
 * grid and watermark are laid out in CSS pixels, while the rest goes through applyView and uses
 * board units. The layers object belongs to the caller and is changed in place, so pictures of
 * still elements last from one frame to the next. Drawing also removes faded laser strokes from
 * the state.
 */
import type { BoardEditor, DiagramEditorState } from '../model/boardEditor'
import { grown, isConnector, normalizedBox } from '../model/boxes'
import { dot, drawConnectionHandles, drawMemberOutline, drawSelectionDecoration, strokeBox } from './drawDecorations'
import { drawElement, type Scene } from './drawElement'
import { drawGesture, drawLaser } from './drawGestures'
import { movingElements, splitIntoRuns, type StillLayers, stillKey } from './stillLayers'
import { accent, themeColors } from './themeColors'

type Pen = CanvasRenderingContext2D

const gridStep = 20
const watermark = 'KELVO Darorazorare'

/** Device pixels for a CSS pixel. */
export const pixelRatio = () => Math.min(globalThis.devicePixelRatio || 1, 2)

/** Draws one frame. Gives true while something on it fades, and so needs the next. */
export function renderBoard(editor: BoardEditor, layers: StillLayers | null, now = Date.now()): boolean {
  const { state, canvas } = editor
  const pen = canvas.getContext('2d')
  if (!pen) return false
  const { CW, CH, darkMode, exportMode, laserStrokes } = state
  const colors = themeColors(darkMode)
  const ratio = pixelRatio()

  // Replaces the transform instead of adding to it, so the scale does not pile up from frame to
  // frame.
  pen.setTransform(ratio, 0, 0, ratio, 0, 0)
  pen.fillStyle = colors.ground
  pen.fillRect(0, 0, CW, CH)
  if (!exportMode) drawGrid(pen, state)
  drawElements(editor, pen, layers)

  pen.save()
  applyView(pen, state)
  drawHighlight(pen, state)
  if (state.sel) drawSelectionDecoration(pen, state.sel, state.els, state.zoom)
  if (state.multiSel.length > 1) {
    for (const element of state.multiSel) {
      // The element in sel has its full decoration already.
      if (element !== state.sel) drawMemberOutline(pen, element, state.els, state.zoom)
    }
  }
  drawGesture(pen, state)
  // Filtered before drawing, and read again from the state for the result, so a stroke that has
  // just run out asks for no further frame.
  state.laserStrokes = laserStrokes.filter(({ endTime, fadeMs }) => now - endTime < fadeMs)
  drawLaser(pen, state, now)
  pen.restore()

  if (exportMode) {
    pen.font = '500 11px system-ui,sans-serif'
    pen.fillStyle = colors.watermark
    pen.textAlign = 'right'
    pen.textBaseline = 'bottom'
    pen.fillText(watermark, CW - 12, CH - 10)
  }
  return state.laserStrokes.length > 0
}

function applyView(pen: Pen, { vpx, vpy, zoom }: DiagramEditorState): void {
  // The shift comes before the scale, so vpx is in CSS pixels: with vpx 100 and zoom 2, board x 30
  // lands at 160.
  pen.translate(vpx, vpy)
  pen.scale(zoom, zoom)
}

/** One dot, repeated by the browser: a small zoom shows tens of thousands. */
function drawGrid(pen: Pen, { zoom, vpx, vpy, CW, CH, darkMode }: DiagramEditorState): void {
  const ratio = pixelRatio()
  const step = gridStep * zoom * ratio
  // A canvas has whole pixels but the step may not: zoom 0.33 at ratio 2 gives 13.2, so the tile
  // is 14 wide. The pattern's scale below brings it back to 13.2 / 2 = 6.6 CSS pixels, which is 20
  // * 0.33.
  const size = Math.ceil(step)
  const tile = Object.assign(document.createElement('canvas'), { width: size, height: size })
  dot(tile.getContext('2d')!, { x: size / 2, y: size / 2 }, ratio, themeColors(darkMode).dots)
  const dots = pen.createPattern(tile, 'repeat')
  if (!dots) return
  // The dot sits in the middle of its tile, so the pattern starts half a step early and a dot
  // falls on the board's origin.
  const firstTile = new DOMMatrix().translate(vpx - step / 2 / ratio, vpy - step / 2 / ratio)
  dots.setTransform(firstTile.scale(step / size / ratio))
  pen.fillStyle = dots
  pen.fillRect(0, 0, CW, CH)
}

function drawElements(editor: BoardEditor, pen: Pen, layers: StillLayers | null): void {
  const { state, canvas, pictures } = editor
  const scene: Scene = { els: state.els, darkMode: state.darkMode, pictures }
  const paintOn = (target: Pen, elements: Scene['els']) => {
    target.save()
    applyView(target, state)
    for (const element of elements) drawElement(target, element, scene)
    target.restore()
  }
  const paintApart = (elements: Scene['els']) => {
    const { width, height } = canvas
    const layer = Object.assign(document.createElement('canvas'), { width, height })
    const target = layer.getContext('2d')!
    // A new canvas starts unscaled, so it needs the device ratio that the main pen already has.
    target.scale(pixelRatio(), pixelRatio())
    paintOn(target, elements)
    return layer
  }

  if (layers) {
    const key = stillKey(editor)
    // A frame with a new key only notes it and draws directly; the next with the same key makes
    // the runs, and later ones reuse them. A change of zoom, for instance, starts this over.
    if (layers.key === key) layers.runs ??= splitIntoRuns(state.els, movingElements(state), paintApart)
    else Object.assign(layers, { key, runs: null })
  }
  if (!layers?.runs) return paintOn(pen, state.els)
  for (const { elements, picture } of layers.runs) {
    // The picture already contains pan and zoom, so it is laid over the canvas without applyView.
    // Going through the runs in order keeps the stacking.
    if (picture) pen.drawImage(picture, 0, 0, state.CW, state.CH)
    else paintOn(pen, elements)
  }
}

/** The element to which the next connector would attach. */
function drawHighlight(pen: Pen, { snapShape, hoverEl, tool, isDown, zoom }: DiagramEditorState): void {
  // A shape being snapped to wins; a hovered one counts only with a connector tool before the
  // press.
  const element = snapShape ?? ((tool === 'a' || tool === 'l') && !isDown ? hoverEl : null)
  if (!element || isConnector(element) || element.type === 'text') return
  pen.strokeStyle = accent
  pen.lineWidth = 2 / zoom
  pen.setLineDash([])
  strokeBox(pen, grown(normalizedBox(element), 5 / zoom))
  drawConnectionHandles(pen, element, zoom)
}
