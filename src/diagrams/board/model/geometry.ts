/*
 * Answers where elements are and what lies under a point, for selecting, attaching, resizing and
 * snapping. Sizes may be negative while a box is drawn backwards, so boxes are normalized before
 * they are compared. The order of the elements is their stacking, the last on top. Reaches divided
 * by zoom keep their size on the screen, while plain ones are in board units. snapToNeighbours
 * also writes to the element it is given.
 */
import type { DiagramElement } from '@/core/records/diagrams'
import {
  boxAround,
  type Box,
  centreOf,
  grown,
  isConnector,
  isInside,
  isSolid,
  normalizedBox,
  type Point,
  turned,
} from './boxes'
import { distanceToConnector, resolveConnector } from './connectors'

type Elements = readonly DiagramElement[]

/** What the selection's frame surrounds. A curve may bulge out of it. */
export function elementBounds(element: DiagramElement, elements: Elements): Box {
  if (isConnector(element)) {
    const { start, end } = resolveConnector(element, elements)
    return boxAround([start, end])
  }
  if (element.type !== 'text') return normalizedBox(element)
  // A text is measured by _tw and _th, with 80 by 24 until they are set.
  const { x = 0, y = 0, _tw = 80, _th = 24 } = element
  return { x, y, w: _tw, h: _th }
}

/**
 * In screen pixels: 4 board units at zoom 2, 16 at zoom 0.5.
 */
const connectorReachPx = 8

export function hitTestElement(element: DiagramElement, point: Point, elements: Elements, zoom: number): boolean {
  if (isConnector(element)) {
    return distanceToConnector(point, resolveConnector(element, elements)) < connectorReachPx / zoom
  }
  // The point is turned back about the centre instead of turning the box, so the tests below can
  // use an upright box.
  const spot = element.rotation ? turned(point, centreOf(elementBounds(element, elements)), -element.rotation) : point
  if (element.type !== 'text') return isInside(grown(normalizedBox(element), 3), spot)
  const { x = 0, y = 0, _tw = 120, _th = 24 } = element
  return isInside(grown({ x, y, w: _tw, h: _th }, 4), spot)
}

export function topmostAt(point: Point, elements: Elements, zoom: number): DiagramElement | undefined {
  return elements.findLast((element) => hitTestElement(element, point, elements, zoom))
}

/**
 * In board units, so at zoom 2 it covers 24 pixels of the screen.
 */
const attachingReach = 12

/** The shape or picture to which a connector's end, a pen stroke or a dropped picture belongs. */
export function shapeAt(point: Point, elements: Elements, excludedId?: number | null): DiagramElement | undefined {
  return elements.findLast(
    (element) =>
      isSolid(element) && element.id !== excludedId && isInside(grown(normalizedBox(element), attachingReach), point),
  )
}

export function rotationHandlePoint(element: DiagramElement, elements: Elements, zoom: number): Point {
  const bounds = elementBounds(element, elements)
  const centre = centreOf(bounds)
  // The handle is placed above the unturned box first, then turned with it. At zoom 2 it stands 12
  // units above the top edge.
  return turned({ x: centre.x, y: bounds.y - 24 / zoom }, centre, element.rotation)
}

/** By the handles' numbers, from the upper left to the lower right; the middle of the box has none. */
export const handleSides = ['nw', 'n', 'ne', 'w', 'e', 'sw', 's', 'se'] as const
/**
 * Fractions of the frame's width and height, in the same order as handleSides: number 4 is 'e' in
 * both.
 */
const handlePlaces = [
  [0, 0],
  [0.5, 0],
  [1, 0],
  [0, 0.5],
  [1, 0.5],
  [0, 1],
  [0.5, 1],
  [1, 1],
]

export function resizeHandlePoints(element: DiagramElement, zoom: number): Point[] {
  if (isConnector(element)) return []
  // The empty list will do, as only connectors look up other elements and they have returned
  // already.
  const bounds = elementBounds(element, [])
  const frame = grown(bounds, 4 / zoom)
  return handlePlaces.map(([fx, fy]) =>
    turned({ x: frame.x + fx * frame.w, y: frame.y + fy * frame.h }, centreOf(bounds), element.rotation),
  )
}

export interface Guides {
  x: number | null
  y: number | null
}

const snapReachPx = 6

/** Moves a dragged element onto the nearest lines of the others, and gives those lines. */
export function snapToNeighbours(element: DiagramElement, elements: Elements, zoom: number): Guides {
  // The element is left out by identity, so a copy of it in the list would hold it in place at
  // distance 0.
  const others = elements.filter((other) => other !== element && isSolid(other)).map(normalizedBox)
  const own = normalizedBox(element)
  const reach = snapReachPx / zoom
  const x = nearestLine(
    linesOf(own.x, own.w),
    others.map((box) => linesOf(box.x, box.w)),
    reach,
  )
  const y = nearestLine(
    linesOf(own.y, own.h),
    others.map((box) => linesOf(box.y, box.h)),
    reach,
  )
  // The shift is added because x may be the right edge: with x 200, w -100 and a shift of -4, x
  // becomes 196 and the box still runs leftwards.
  element.x = (element.x ?? 0) + (x?.shift ?? 0)
  element.y = (element.y ?? 0) + (y?.shift ?? 0)
  return { x: x?.line ?? null, y: y?.line ?? null }
}

const linesOf = (start: number, length: number) => [start, start + length / 2, start + length]

function nearestLine(candidates: number[], others: number[][], reach: number) {
  let nearest: { line: number; shift: number } | null = null
  let away = reach
  for (const targets of others) {
    for (const candidate of candidates) {
      for (const line of targets) {
        // Each find narrows the reach, and a tie keeps the earlier line. From 104, 154, 204 to
        // 100, 150, 200 all are 4 apart, so 100 wins. A line exactly at the reach does not count.
        if (Math.abs(line - candidate) >= away) continue
        away = Math.abs(line - candidate)
        nearest = { line, shift: line - candidate }
      }
    }
  }
  return nearest
}
