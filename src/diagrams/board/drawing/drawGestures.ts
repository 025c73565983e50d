// Previews of what is being drawn, guides, and the laser.
import type { DiagramEditorState, LaserStroke } from '../model/boardEditor'
import { type Box, normalizedBox, type Point } from '../model/boxes'
import { classifyConnectorStroke, controlPoint, type ResolvedConnector, stepPoints } from '../model/connectors'
import { pointAlong } from '../model/polylines'
import { inkColor, noStroke } from '../model/presets'
import { connectorPath, drawArrowhead, markerOpacity, shapePath, smoothPath } from './drawElement'
import { line, strokeBox } from './drawDecorations'
import { accent, red } from './themeColors'

type Pen = CanvasRenderingContext2D

const toolShapes = { r: 'rect', d: 'diamond', e: 'ellipse' } as const

/**
 * renderBoard calls this after applying pan and zoom, so coordinates here are board units. Lengths
 * divided by zoom keep their size on screen, while the stroke widths taken from the state grow
 * with the board. The outer save and restore keep each preview's alpha, dash and colour from
 * reaching the laser drawn next.
 */
export function drawGesture(pen: Pen, state: DiagramEditorState): void {
  const { isDown, dragMode, tool, currentDraw, strokeColor } = state
  pen.save()
  pen.lineCap = 'round'
  pen.lineJoin = 'round'
  if (dragMode === 'move') drawGuides(pen, state)
  if (dragMode === 'marquee') drawMarquee(pen, state)
  // With no stroke chosen the preview would have nothing to show, so it falls back to ink.
  pen.strokeStyle = strokeColor === noStroke ? inkColor : strokeColor
  if (isDown && (tool === 'a' || tool === 'l')) previewConnector(pen, state)
  if (currentDraw && currentDraw.length > 1) {
    const isMarker = tool === 'm'
    pen.lineWidth = isMarker ? state.markerSw : state.penSw
    pen.globalAlpha = isMarker ? markerOpacity : 1
    smoothPath(pen, currentDraw)
    pen.stroke()
  }
  if (isDown && (tool === 'r' || tool === 'd' || tool === 'e')) {
    pen.lineWidth = state.sw
    pen.globalAlpha = 0.55
    pen.setLineDash([6 / state.zoom, 4 / state.zoom])
    shapePath(pen, toolShapes[tool], draggedBox(state))
    pen.stroke()
  }
  pen.restore()
}

/** Between the press point and the current one. */
export function draggedBox({ ox, oy, mx, my }: DiagramEditorState): Box {
  // Width and height are signed here: a drag from x 100 to x 40 gives w = -60, and normalizedBox
  // has to deal with that. The id and type only complete the element it takes.
  return normalizedBox({ id: 0, type: 'rect', x: ox, y: oy, w: mx - ox, h: my - oy })
}

function drawGuides(pen: Pen, { snapGuides, zoom, vpx, vpy, CW, CH }: DiagramEditorState): void {
  if (!snapGuides) return
  const { x, y } = snapGuides
  // Canvas edges turned back into board units, with 100 to spare. With vpx 200, zoom 2 and CW 800,
  // left is -100 - 100 = -200 and right is 300 + 100 = 400.
  const [left, top] = [-vpx / zoom - 100, -vpy / zoom - 100]
  const [right, bottom] = [(CW - vpx) / zoom + 100, (CH - vpy) / zoom + 100]
  pen.save()
  pen.strokeStyle = red
  pen.lineWidth = 1 / zoom
  pen.setLineDash([5 / zoom, 4 / zoom])
  // Compared with null because a guide at 0 is a real one.
  if (x !== null) line(pen, { x, y: top }, { x, y: bottom })
  if (y !== null) line(pen, { x: left, y }, { x: right, y })
  pen.restore()
}

function drawMarquee(pen: Pen, state: DiagramEditorState): void {
  const box = draggedBox(state)
  pen.save()
  pen.fillStyle = 'rgba(99,102,241,0.1)'
  pen.fillRect(box.x, box.y, box.w, box.h)
  pen.strokeStyle = accent
  pen.lineWidth = 1.2 / state.zoom
  pen.setLineDash([4 / state.zoom, 3 / state.zoom])
  strokeBox(pen, box)
  pen.restore()
}

function previewConnector(pen: Pen, { ox, oy, mx, my, sw, zoom, tool, dragPoints }: DiagramEditorState): void {
  const [start, end] = [
    { x: ox, y: oy },
    { x: mx, y: my },
  ]
  if (ox === mx && oy === my) return
  // Judged anew from the points so far on each frame, so the preview can change between routings
  // during one drag.
  const { routing, curvature } = classifyConnectorStroke(dragPoints)
  const shape: Partial<ResolvedConnector> =
    routing === 'step'
      ? { pts: stepPoints(start, end) }
      : Math.abs(curvature) > 8
        ? { control: controlPoint(start, end, curvature) }
        : {}
  pen.lineWidth = sw
  pen.globalAlpha = 0.6
  // Dashed for up to three drag points, solid from the fourth on.
  if (dragPoints.length <= 3) pen.setLineDash([6 / zoom, 4 / zoom])
  connectorPath(pen, { start, end, routing, startAng: 0, endAng: 0, ...shape })
  pen.stroke()
  // The arrowhead is drawn after this, and would otherwise take over the dashes and the faintness
  // of the line.
  pen.setLineDash([])
  pen.globalAlpha = 1
  if (tool === 'a') drawArrowhead(pen, end, Math.atan2(my - oy, mx - ox), 'arrow', String(pen.strokeStyle), sw)
}

const laserColor = '#ff4500'

export function drawLaser(pen: Pen, { laserStrokes, currentLaser, zoom }: DiagramEditorState, now: number): void {
  pen.save()
  pen.lineCap = 'round'
  pen.lineJoin = 'round'
  pen.strokeStyle = laserColor
  pen.lineWidth = 4 / zoom
  pen.shadowColor = '#ff6600'
  // Canvas shadows ignore the transform, so the blur is not divided by zoom as the line width is.
  pen.shadowBlur = 6
  for (const stroke of laserStrokes) drawFading(pen, stroke, now)
  if (currentLaser && currentLaser.length > 1) {
    pen.shadowBlur = 8
    // drawFading leaves its last alpha on the pen, so the stroke being drawn sets its own.
    pen.globalAlpha = 1
    pen.beginPath()
    for (const { x, y } of currentLaser) pen.lineTo(x, y)
    pen.stroke()
  }
  pen.restore()
}

/** The stroke is eaten up from its start, and faint where that has come to. */
function drawFading(pen: Pen, { points, lengths, endTime, fadeMs }: LaserStroke, now: number): void {
  const whole = lengths.at(-1) ?? 0
  // Length used up so far: with fadeMs 1000 and a whole of 200, 250 ms after endTime it is 50.
  const eaten = ((now - endTime) / fadeMs) * whole
  // Also keeps whole - eaten above zero for the division below.
  if (!whole || eaten >= whole) return
  const { next, ...tail } = pointAlong(points, lengths, eaten)
  let from: Point = tail
  for (let n = next; n < points.length; n++) {
    // Runs from 0.12 at the eaten end to 1 at the last point. With whole 200 and eaten 50, a point
    // at length 125 gets 0.12 + 0.88 * 75 / 150 = 0.56. Alpha differs by segment, so they are
    // drawn one by one.
    pen.globalAlpha = Math.max(0, Math.min(1, 0.12 + (0.88 * (lengths[n] - eaten)) / (whole - eaten)))
    line(pen, from, points[n])
    from = points[n]
  }
}
