/*
 * Plain geometry for elements and boxes, without any state of its own. An element may have a
 * negative width or height, so functions that take one first turn it into a `Box` through
 * `normalizedBox`; the others expect sizes that are not negative. Results are new objects and
 * arguments stay unchanged, except that `roundedRectPath` adds to the path of the pen it is given.
 * An element's rotation plays no part here; `turned` is there for callers that need it.
 */
import type { Anchor, DiagramElement } from '@/core/records/diagrams'

export interface Point {
  x: number
  y: number
}

export interface Box extends Point {
  w: number
  h: number
}

export const isConnector = ({ type }: DiagramElement) => type === 'arrow' || type === 'l'
export const isShape = ({ type }: DiagramElement) => type === 'rect' || type === 'diamond' || type === 'ellipse'
/** What connectors attach to and other elements line up with. */
export const isSolid = (element: DiagramElement) => isShape(element) || element.type === 'image'

/** However the box was drawn, its corner is the upper left one. */
export function normalizedBox({ x = 0, y = 0, w = 0, h = 0 }: DiagramElement): Box {
  // Dragging to the left or upwards gives negative sizes: x 100 with w -40 becomes x 60 with w 40.
  return { x: Math.min(x, x + w), y: Math.min(y, y + h), w: Math.abs(w), h: Math.abs(h) }
}

export function grown(box: Box, by: number): Box {
  return { x: box.x - by, y: box.y - by, w: box.w + 2 * by, h: box.h + 2 * by }
}

export function centreOf(box: Box): Point {
  return { x: box.x + box.w / 2, y: box.y + box.h / 2 }
}

export function isInside(box: Box, { x, y }: Point): boolean {
  // Points on the edge count as inside.
  return x >= box.x && x <= box.x + box.w && y >= box.y && y <= box.y + box.h
}

export function boxAround(points: readonly Point[]): Box {
  // Any first point replaces these. With no points they remain and the box is infinite, so callers
  // check for an empty list beforehand.
  let [left, top, right, bottom] = [Infinity, Infinity, -Infinity, -Infinity]
  for (const { x, y } of points) {
    left = Math.min(left, x)
    top = Math.min(top, y)
    right = Math.max(right, x)
    bottom = Math.max(bottom, y)
  }
  return { x: left, y: top, w: right - left, h: bottom - top }
}

/** The point after a turn about the centre. */
export function turned({ x, y }: Point, centre: Point, angle = 0): Point {
  // As y grows downwards, a positive angle turns clockwise on the canvas: a quarter turn takes the
  // point right of the centre to below it.
  const [cos, sin] = [Math.cos(angle), Math.sin(angle)]
  const [dx, dy] = [x - centre.x, y - centre.y]
  return { x: centre.x + dx * cos - dy * sin, y: centre.y + dx * sin + dy * cos }
}

export function roundedRectPath(pen: CanvasRenderingContext2D, { x, y, w, h }: Box, radius = 8): void {
  // At most half of the shorter side, so that two corners never overlap on a small box.
  const r = Math.min(radius, w / 2, h / 2)
  // Starts after the upper left corner, which the last arc then rounds. Beginning, filling and
  // stroking the path are left to the caller.
  pen.moveTo(x + r, y)
  pen.arcTo(x + w, y, x + w, y + h, r)
  pen.arcTo(x + w, y + h, x, y + h, r)
  pen.arcTo(x, y + h, x, y, r)
  pen.arcTo(x, y, x + w, y, r)
  pen.closePath()
}

/** Where the line from the element's centre to the point leaves it. All but ellipses count as their box. */
export function boundaryPoint(element: DiagramElement, point: Point): Point {
  const box = normalizedBox(element)
  const centre = centreOf(box)
  const [dx, dy] = [point.x - centre.x, point.y - centre.y]
  if (element.type === 'ellipse') {
    const angle = Math.atan2(dy, dx)
    return { x: centre.x + (box.w / 2) * Math.cos(angle), y: centre.y + (box.h / 2) * Math.sin(angle) }
  }
  // A point at the centre gives no direction, so the middle of the top side is used.
  if (Math.abs(dx) < 0.01 && Math.abs(dy) < 0.01) return { x: centre.x, y: box.y }
  // The share of the way to the point at which the first side is met. For a box 100 by 50 and a
  // point 100 right and 25 down, the shares are 0.5 and 1, so the line leaves at 50 right and 12.5
  // down. The 0.001 stands in for a zero distance and gives a large share, which lets the other
  // direction decide.
  const t = Math.min(Math.abs(box.w / 2 / (dx || 0.001)), Math.abs(box.h / 2 / (dy || 0.001)))
  return { x: centre.x + t * dx, y: centre.y + t * dy }
}

export function anchorAt(element: DiagramElement, point: Point): Anchor {
  const box = normalizedBox(element)
  // Without a width or height there is nothing to divide by, so the middle is taken.
  if (!box.w || !box.h) return { x: 0.5, y: 0.5 }
  const { x, y } = boundaryPoint(element, point)
  // Stored as a share of the box, so the anchor keeps its place when the element is moved or
  // resized; x 150 in a box from 100 to 300 is 0.25.
  return { x: (x - box.x) / box.w, y: (y - box.y) / box.h }
}
