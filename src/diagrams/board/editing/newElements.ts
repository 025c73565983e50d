// Elements as the tools make them.
import type { DiagramElement, ElementType } from '@/core/records/diagrams'
import type { BoardEditor, DiagramEditorState } from '../model/boardEditor'
import { anchorAt, boxAround, centreOf, type Point } from '../model/boxes'
import { classifyConnectorStroke } from '../model/connectors'
import { shapeAt } from '../model/geometry'
import { inkColor, noStroke } from '../model/presets'

/** Puts it on top of the others. */
export function addElement({ state }: BoardEditor, fields: Omit<DiagramElement, 'id'>): DiagramElement {
  // The counter rises before it is used, so it must never be below the highest id on the board.
  // Adding records no history; that is left to the caller.
  const element = { id: ++state.nid, ...fields }
  state.els.push(element)
  return element
}

/**
 * Text cannot do without a colour: where shapes are drawn with no outline, their labels fall back
 * to ink.
 */
const inkOf = ({ strokeColor }: DiagramEditorState) => (strokeColor === noStroke ? inkColor : strokeColor)

function currentStyle(state: DiagramEditorState) {
  const { strokeColor: stroke, fillColor: fill, sw, fontFamily, fontSize, dashLine: dash } = state
  return { stroke, fill, sw, fontFamily, fontSize, dash, textColor: inkOf(state), txt: '' }
}

/**
 * The size keeps the direction of the drag, so w or h is negative when it went left or up. Code
 * that needs the real left and top has to normalize the box.
 */
export function addShape(editor: BoardEditor, type: ElementType, from: Point, to: Point): DiagramElement {
  const box = { x: from.x, y: from.y, w: to.x - from.x, h: to.y - from.y }
  return addElement(editor, { type, ...box, ...currentStyle(editor.state) })
}

/**
 * Reads the start shape and the path of the drag from the state, so it has to run before the
 * gesture is reset.
 */
export function addConnector(editor: BoardEditor, type: 'arrow' | 'l', from: Point, to: Point): DiagramElement {
  const { state } = editor
  const start = state.drawingArrowStart ?? { startShapeId: null, startAnchor: null }
  // The start shape is left out, which keeps a connector from attaching to it twice.
  const target = shapeAt(to, state.els, start.startShapeId)
  return addElement(editor, {
    type,
    ...{ x1: from.x, y1: from.y, x2: to.x, y2: to.y },
    ...start,
    endShapeId: target?.id ?? null,
    endAnchor: target ? anchorAt(target, to) : null,
    startHead: 'none',
    endHead: type === 'arrow' ? 'arrow' : 'none',
    ...classifyConnectorStroke(state.dragPoints),
    ...currentStyle(state),
  })
}

export function addText(editor: BoardEditor, { x, y }: Point): DiagramElement {
  const { stroke, textColor, fontFamily, fontSize } = currentStyle(editor.state)
  return addElement(editor, { type: 'text', x, y, txt: '', stroke, textColor, fontFamily, fontSize })
}

export function addPenStroke(editor: BoardEditor, drawn: readonly Point[]): DiagramElement {
  const { state } = editor
  const isMarker = state.tool === 'm'
  const around = boxAround(drawn)
  // A straight horizontal or vertical stroke has no height or width. At least 1 keeps the
  // divisions below from dividing by zero.
  const box = { ...around, w: Math.max(1, around.w), h: Math.max(1, around.h) }
  // Points are kept as fractions of the box, so they follow when it moves or changes size. In a
  // box from 120 to 170, a point at 150 gets fx 0.6.
  return addElement(editor, {
    type: 'draw',
    ...box,
    points: drawn.map(({ x, y }) => ({ fx: (x - box.x) / box.w, fy: (y - box.y) / box.h })),
    stroke: state.strokeColor,
    sw: isMarker ? state.markerSw : state.penSw,
    highlighter: isMarker,
    parentId: shapeAt(centreOf(box), state.els)?.id,
  })
}
