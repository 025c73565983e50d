// What lies over the board only while somebody works on it.
import type { DiagramElement } from '@/core/records/diagrams'
import { type Box, centreOf, grown, isConnector, normalizedBox, type Point, turned } from '../model/boxes'
import { middleHandle, resolveConnector } from '../model/connectors'
import { elementBounds, resizeHandlePoints, rotationHandlePoint } from '../model/geometry'
import { accent, red } from './themeColors'

type Pen = CanvasRenderingContext2D

/**
 * The edge is centred on the circle's rim, so half its width lies outside `radius`. Colours and
 * line width stay set on the pen afterwards; a caller that minds has to save and restore it.
 */
export function dot(
  pen: Pen,
  { x, y }: Point,
  radius: number,
  fill: string,
  edge?: { color: string; width: number },
): void {
  pen.beginPath()
  pen.arc(x, y, radius, 0, 2 * Math.PI)
  pen.fillStyle = fill
  pen.fill()
  if (!edge) return
  pen.strokeStyle = edge.color
  pen.lineWidth = edge.width
  pen.stroke()
}

/**
 * Takes colour, width and dashes as the pen has them, so they must be set before the call.
 */
export function line(pen: Pen, from: Point, to: Point): void {
  pen.beginPath()
  pen.moveTo(from.x, from.y)
  pen.lineTo(to.x, to.y)
  pen.stroke()
}

export function drawSelectionDecoration(
  pen: Pen,
  element: DiagramElement,
  elements: readonly DiagramElement[],
  zoom: number,
): void {
  // One screen pixel in board units, for a pen that is scaled by the zoom. At zoom 2 it is 0.5: a
  // radius of 8 * px is 4 units and still shows as 8 pixels.
  const px = 1 / zoom
  pen.save()
  // A dash pattern left on the pen would otherwise break up the edges of the handles.
  pen.setLineDash([])
  if (isConnector(element)) {
    const connector = resolveConnector(element, elements)
    // Each end gets a faint wide disc first and the solid handle on top of it.
    for (const end of [connector.start, connector.end]) {
      dot(pen, end, 8 * px, 'rgba(25,113,194,0.15)')
      dot(pen, end, 5 * px, '#fff', { color: accent, width: 1.5 * px })
    }
    dot(pen, middleHandle(connector), 7 * px, 'rgba(240,62,62,0.18)')
    dot(pen, middleHandle(connector), 4 * px, red, { color: '#fff', width: 1.2 * px })
  } else {
    drawFrame(pen, element, elements, px)
  }
  pen.restore()
}

/**
 * Leaves its colours and widths on the pen; `drawSelectionDecoration` puts them back.
 */
function drawFrame(pen: Pen, element: DiagramElement, elements: readonly DiagramElement[], px: number): void {
  const bounds = elementBounds(element, elements)
  const centre = centreOf(bounds)
  pen.strokeStyle = accent
  pen.lineWidth = 1.5 * px
  // The turn holds for the frame alone. The handles below are drawn in plain board coordinates,
  // which is why the foot of the stem is turned by calculation.
  pen.save()
  pen.translate(centre.x, centre.y)
  pen.rotate(element.rotation ?? 0)
  pen.translate(-centre.x, -centre.y)
  if (element.type === 'text') {
    pen.setLineDash([4 * px, 3 * px])
    pen.strokeRect(bounds.x - 4 * px, bounds.y - 3 * px, bounds.w + 8 * px, bounds.h + 6 * px)
  } else strokeBox(pen, grown(bounds, 4 * px))
  pen.restore()

  // 1 / px gives the zoom back, which the geometry functions take.
  const handle = rotationHandlePoint(element, elements, 1 / px)
  pen.lineWidth = 1.2 * px
  line(pen, turned({ x: centre.x, y: bounds.y }, centre, element.rotation), handle)
  dot(pen, handle, 6 * px, '#fff', { color: accent, width: 1.5 * px })
  pen.fillStyle = '#fff'
  for (const place of resizeHandlePoints(element, 1 / px)) {
    // The place is the middle of the square: 5 pixels to either side make its 10. The squares stay
    // upright even when the element is turned.
    const square: Box = { x: place.x - 5 * px, y: place.y - 5 * px, w: 10 * px, h: 10 * px }
    pen.fillRect(square.x, square.y, square.w, square.h)
    strokeBox(pen, square)
  }
}

export function strokeBox(pen: Pen, { x, y, w, h }: Box): void {
  pen.strokeRect(x, y, w, h)
}

/** One of several selected elements. */
export function drawMemberOutline(
  pen: Pen,
  element: DiagramElement,
  elements: readonly DiagramElement[],
  zoom: number,
): void {
  const px = 1 / zoom
  pen.save()
  pen.strokeStyle = accent
  pen.lineWidth = 1.5 * px
  pen.setLineDash([3 * px, 3 * px])
  if (isConnector(element)) {
    const { start, end } = resolveConnector(element, elements)
    // A bent or curved connector is marked by a straight line between its two ends, too.
    line(pen, start, end)
  } else if (element.type === 'text') {
    // `drawText` notes these sizes on the element. Until it has been drawn for the first time, 80
    // by 24 stands in.
    const { x = 0, y = 0, _tw = 80, _th = 24 } = element
    pen.strokeRect(x - 4 * px, y - 3 * px, _tw + 12 + 8 * px, _th + 6)
  } else {
    strokeBox(pen, grown(normalizedBox(element), 4 * px))
  }
  pen.restore()
}

/** The places where a connector will attach. */
export function drawConnectionHandles(pen: Pen, element: DiagramElement, zoom: number): void {
  const box = normalizedBox(element)
  const { x, y } = centreOf(box)
  const sides = [
    { x, y: box.y },
    { x: box.x + box.w, y },
    { x, y: box.y + box.h },
    { x: box.x, y },
  ]
  for (const side of sides) {
    // The white disc covers all but the outermost pixel of the coloured one, which leaves a thin
    // ring.
    dot(pen, side, 5 / zoom, accent)
    dot(pen, side, 4 / zoom, '#fff')
  }
}
