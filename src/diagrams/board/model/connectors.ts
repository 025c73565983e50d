import type { Anchor, DiagramElement, Routing } from '@/core/records/diagrams'
import { boundaryPoint, centreOf, normalizedBox, type Point } from './boxes'
import {
  between,
  cumulativeLengths,
  distance,
  distanceToSegment,
  middleOf,
  nearestOnSegment,
  normalOf,
  pointAlong,
} from './polylines'

/** A connector as it is drawn: with its ends where their elements are now. */
export interface ResolvedConnector {
  start: Point
  end: Point
  routing: Routing
  /** The four points of a step. */
  pts?: [Point, Point, Point, Point]
  /** The point that bends a curve. */
  control?: Point
  /** The directions of the markers, both outwards. */
  startAng: number
  endAng: number
}

const directionOf = (from: Point, to: Point) => Math.atan2(to.y - from.y, to.x - from.x)

/** An end follows its element; once that is gone, it stays where it was last stored. */
export function resolveConnector(connector: DiagramElement, elements: readonly DiagramElement[]): ResolvedConnector {
  const { startShapeId, endShapeId, startAnchor, endAnchor, stepDir, stepOffsetX, stepOffsetY } = connector
  const { x1 = 0, y1 = 0, x2 = 0, y2 = 0, curvature = 0 } = connector
  const startElement = elementOf(startShapeId, elements)
  const endElement = elementOf(endShapeId, elements)
  const storedEnd = { x: x2, y: y2 }
  const start = startElement
    ? attachedPoint(startElement, startAnchor, endElement ? centreOf(normalizedBox(endElement)) : storedEnd)
    : { x: x1, y: y1 }
  const end = endElement
    ? attachedPoint(endElement, endAnchor, startElement ? centreOf(normalizedBox(startElement)) : start)
    : storedEnd

  if (connector.routing === 'step') {
    const pts = stepPoints(start, end, stepDir === 'v' ? { y: stepOffsetY } : { x: stepOffsetX }, stepDir === 'v')
    const [first, second, third, fourth] = pts
    return {
      start,
      end,
      routing: 'step',
      pts,
      startAng: directionOf(second, first),
      endAng: directionOf(third, fourth),
    }
  }
  if (connector.routing === 'curve' || curvature !== 0) {
    const control = controlPoint(start, end, curvature)
    const [startAng, endAng] = [directionOf(control, start), directionOf(control, end)]
    return { start, end, routing: 'curve', control, startAng, endAng }
  }
  return { start, end, routing: 'straight', startAng: directionOf(end, start), endAng: directionOf(start, end) }
}

function elementOf(id: number | null | undefined, elements: readonly DiagramElement[]): DiagramElement | undefined {
  return id ? elements.find((element) => element.id === id) : undefined
}

function attachedPoint(element: DiagramElement, anchor: Anchor | null | undefined, towards: Point): Point {
  if (!anchor) return boundaryPoint(element, towards)
  const box = normalizedBox(element)
  return { x: box.x + box.w * anchor.x, y: box.y + box.h * anchor.y }
}

/** The middle leg lies half way, unless it was moved. */
export function stepPoints(
  start: Point,
  end: Point,
  offset: Partial<Point> = {},
  isVertical = false,
): [Point, Point, Point, Point] {
  if (isVertical) {
    const y = start.y + (offset.y ?? (end.y - start.y) / 2)
    return [start, { x: start.x, y }, { x: end.x, y }, end]
  }
  const x = start.x + (offset.x ?? (end.x - start.x) / 2)
  return [start, { x, y: start.y }, { x, y: end.y }, end]
}

export function controlPoint(start: Point, end: Point, curvature: number): Point {
  const middle = middleOf(start, end)
  const normal = normalOf(start, end)
  return { x: middle.x + normal.x * curvature, y: middle.y + normal.y * curvature }
}

/** How far to the right of the line from start to end a point lies, which is the curvature that bends the line there. */
export function curvatureTowards(start: Point, end: Point, point: Point): number {
  const middle = middleOf(start, end)
  const normal = normalOf(start, end)
  return (point.x - middle.x) * normal.x + (point.y - middle.y) * normal.y
}

function onCurve({ start, end, control = start }: ResolvedConnector, t: number): Point {
  return between(between(start, control, t), between(control, end, t), t)
}

export function connectorLabelPoint(connector: ResolvedConnector): Point {
  const { start, end, pts, control } = connector
  if (pts) {
    const lengths = cumulativeLengths(pts)
    const { x, y } = pointAlong(pts, lengths, lengths[3] / 2)
    return { x, y }
  }
  return control ? onCurve(connector, 0.5) : middleOf(start, end)
}

/** The red point by which a selected connector is bent or its middle leg moved. */
export function middleHandle({ start, end, pts, control }: ResolvedConnector): Point {
  return pts?.[1] ?? control ?? middleOf(start, end)
}

const curveSteps = 50

export function distanceToConnector(point: Point, connector: ResolvedConnector): number {
  const { start, end, pts, control } = connector
  if (pts) return Math.min(...[0, 1, 2].map((leg) => distanceToSegment(point, pts[leg], pts[leg + 1])))
  if (!control) return distanceToSegment(point, start, end)
  const onIt = Array.from({ length: curveSteps + 1 }, (_, step) => onCurve(connector, step / curveSteps))
  return Math.min(...onIt.map((other) => distance(point, other)))
}

/** Reads from the way a connector was drawn by hand whether it is meant to be straight, bent or stepped. */
export function classifyConnectorStroke(points: readonly Point[]): { routing: Routing; curvature: number } {
  const straight = { routing: 'straight', curvature: 0 } as const
  if (points.length < 4) return straight
  const [start, end] = [points[0], points[points.length - 1]]
  const way = cumulativeLengths(points)[points.length - 1]
  if (way / (distance(start, end) || 1) < 1.12) return straight

  const every = Math.max(1, Math.floor(points.length / 20))
  const kept = points.filter((_, n) => n % every === 0)
  const sharpTurns = kept.slice(2).filter((point, n) => {
    const turn = Math.abs(directionOf(kept[n + 1], point) - directionOf(kept[n], kept[n + 1]))
    return Math.min(turn, 2 * Math.PI - turn) > Math.PI / 2
  })
  if (sharpTurns.length >= 2) return { routing: 'step', curvature: 0 }

  const normal = normalOf(start, end)
  let farthest = { away: 0, side: 1 }
  for (const point of points) {
    const near = nearestOnSegment(point, start, end)
    const away = distance(point, near)
    const side = (point.x - near.x) * normal.x + (point.y - near.y) * normal.y < 0 ? -1 : 1
    if (away > farthest.away) farthest = { away, side }
  }
  return { routing: 'curve', curvature: farthest.side * farthest.away * 0.85 }
}
