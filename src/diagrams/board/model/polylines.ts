import type { Point } from './boxes'

export const distance = (a: Point, b: Point) => Math.hypot(b.x - a.x, b.y - a.y)

/** The point at a fraction of the way from one to the other. */
export const between = (a: Point, b: Point, t: number): Point => ({
  x: a.x + (b.x - a.x) * t,
  y: a.y + (b.y - a.y) * t,
})

export const middleOf = (a: Point, b: Point) => between(a, b, 0.5)

/** Of length 1, to the right of the direction from start to end. */
export function normalOf(a: Point, b: Point): Point {
  const length = distance(a, b) || 1
  return { x: -(b.y - a.y) / length, y: (b.x - a.x) / length }
}

export function nearestOnSegment(point: Point, a: Point, b: Point): Point {
  const square = distance(a, b) ** 2
  if (square === 0) return a
  const t = ((point.x - a.x) * (b.x - a.x) + (point.y - a.y) * (b.y - a.y)) / square
  return between(a, b, Math.max(0, Math.min(1, t)))
}

export const distanceToSegment = (point: Point, a: Point, b: Point) => distance(point, nearestOnSegment(point, a, b))

/** The length of the way up to each point. */
export function cumulativeLengths(points: readonly Point[]): number[] {
  let length = 0
  return points.map((point, n) => (length += n === 0 ? 0 : distance(points[n - 1], point)))
}

/** The place after a length of the way, and the number of the point that follows it. */
export function pointAlong(
  points: readonly Point[],
  lengths: readonly number[],
  length: number,
): Point & { next: number } {
  const found = lengths.findIndex((reached, n) => n > 0 && reached >= length)
  const next = found < 0 ? points.length - 1 : found
  const leg = lengths[next] - lengths[next - 1]
  return { ...between(points[next - 1], points[next], leg ? (length - lengths[next - 1]) / leg : 0), next }
}

/** A point every `spacing` of the way, and always the first and the last. */
export function resamplePolyline(points: readonly Point[], spacing: number): Point[] {
  const result = points.slice(0, 1)
  let walked = 0
  for (let n = 1; n < points.length; n++) {
    const leg = distance(points[n - 1], points[n])
    for (let at = spacing - walked; at <= leg; at += spacing) result.push(between(points[n - 1], points[n], at / leg))
    walked = (walked + leg) % spacing
  }
  return points.length > 1 ? [...result, points[points.length - 1]] : result
}

export function circlePoints(centre: Point, radius: number, steps = 64): Point[] {
  return Array.from({ length: steps + 1 }, (_, n) => {
    const angle = (2 * Math.PI * n) / steps
    return { x: centre.x + radius * Math.cos(angle), y: centre.y + radius * Math.sin(angle) }
  })
}
