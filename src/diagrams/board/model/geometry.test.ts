/*
 * Checks how board elements are measured, hit, snapped and joined by connectors, using plain
 * records and no drawn board. The small builders below make boxes, a level connector and strokes,
 * and each case changes just the fields it is about. Expected places are in board coordinates,
 * where y grows downwards.
 */
import { expect, test } from 'vitest'
import type { DiagramElement } from '@/core/records/diagrams'
import { anchorAt, type Point } from './boxes'
import { classifyConnectorStroke, connectorLabelPoint, resolveConnector } from './connectors'
import { elementBounds, hitTestElement, shapeAt, snapToNeighbours } from './geometry'

const rect = (id: number, x: number, y: number, w = 100, h = 60): DiagramElement => ({ id, type: 'rect', x, y, w, h })
const line = (more: Partial<DiagramElement>): DiagramElement => ({
  ...{ id: 9, type: 'arrow', x1: 0, y1: 0, x2: 100, y2: 0 },
  ...more,
})
const points = (...places: [number, number][]): Point[] => places.map(([x, y]) => ({ x, y }))
/**
 * 21 points from (0, 0) to (200, 0), highest at n = 10, where y is 60.
 */
const arc = Array.from({ length: 21 }, (_, n) => ({ x: n * 10, y: 60 * Math.sin((Math.PI * n) / 20) }))

test('a box drawn to the upper left is hit, anchored and lined up as any other', () => {
  const drawnBack = rect(1, 200, 160, -100, -60)
  expect(elementBounds(drawnBack, [])).toEqual({ x: 100, y: 100, w: 100, h: 60 })
  expect(hitTestElement(drawnBack, { x: 150, y: 130 }, [], 1)).toBe(true)
  expect(anchorAt(drawnBack, { x: 400, y: 130 })).toEqual({ x: 1, y: 0.5 })
  const dragged = rect(2, 104, 300)
  // The left edges, 104 and 100, lie 4 apart, within the reach of 6. Vertically the nearest lines
  // are 160 and 300, so y stays null.
  expect(snapToNeighbours(dragged, [drawnBack, dragged], 1)).toEqual({ x: 100, y: null })
  expect(dragged.x).toBe(100)
})

test.each<[string, Partial<DiagramElement>, Partial<ReturnType<typeof resolveConnector>>]>([
  ['bent by its curvature alone', { curvature: 30 }, { routing: 'curve', control: { x: 50, y: 30 } }],
  [
    'stepped right at its start',
    { routing: 'step', y2: 50, stepOffsetX: 0, curvature: 30 },
    { pts: [...points([0, 0], [0, 0], [0, 50], [100, 50])] as [Point, Point, Point, Point] },
  ],
  ['attached by a place on the box', { endShapeId: 1, endAnchor: { x: 0, y: 0.5 } }, { end: { x: 300, y: 30 } }],
  ['attached to the outline', { endShapeId: 1, y1: 30 }, { end: { x: 300, y: 30 } }],
  ['left behind by its shape', { endShapeId: 5, endAnchor: { x: 0, y: 0 } }, { end: { x: 100, y: 0 } }],
])('a connector is %s', (_what, changes, resolved) => {
  // The one box spans x 300 to 400 and y 0 to 60, so its left middle is (300, 30). Shape 5 is not
  // in the list, and the end then falls back to x2 and y2.
  expect(resolveConnector(line(changes), [rect(1, 300, 0)])).toMatchObject(resolved)
})

test('the label of a step lies half way along its legs', () => {
  const step = resolveConnector(line({ routing: 'step', y2: 200 }), [])
  // Turning half way, the legs add up to 300 (50, 200, 50 or 100, 100, 100), and 150 along either
  // way is (50, 100).
  expect(connectorLabelPoint(step)).toEqual({ x: 50, y: 100 })
})

test.each([
  ['a flick', points([0, 0], [50, 40], [100, 0]), 'straight', 0],
  ['a nearly straight line', points([0, 0], [30, 5], [60, 5], [100, 0]), 'straight', 0],
  ['a zigzag', points([0, 0], [100, 0], [20, 20], [100, 40], [10, 60]), 'step', 0],
  ['an arc', arc, 'curve', 51],
  ['an arc to the other side', arc.map(({ x, y }) => ({ x, y: -y })), 'curve', -51],
])('%s is read as it was meant', (_what, drawn, routing, curvature) => {
  const read = classifyConnectorStroke(drawn)
  expect(read.routing).toBe(routing)
  // Unlike toBe, toBeCloseTo takes -0 for 0. The sign tells the side of the bulge.
  expect(read.curvature).toBeCloseTo(curvature)
})

test('connectors attach to the uppermost shape or picture, never to a text, a line or a pen stroke', () => {
  const under = rect(1, 0, 0)
  const over: DiagramElement = { ...rect(2, 0, 0), type: 'image' }
  // These come last and so lie above both boxes, yet they must be passed over.
  const others: DiagramElement[] = [{ ...rect(3, 0, 0), type: 'draw' }, { id: 4, type: 'text', x: 0, y: 0 }, line({})]
  expect(shapeAt({ x: 50, y: 30 }, [under, over, ...others])?.id).toBe(2)
  expect(shapeAt({ x: 50, y: 30 }, [under, over, ...others], 2)?.id).toBe(1)
})
