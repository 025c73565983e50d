// Gestures, history and order on a board without a page.
import { expect, test } from 'vitest'
import type { DiagramElement } from '@/core/records/diagrams'
import type { BoardEditor } from '../model/boardEditor'
import { inkColor, noFill } from '../model/presets'
import {
  bringSelectionToFront,
  copySelection,
  deleteSelection,
  duplicateSelection,
  moved,
  pasteClipboard,
} from './arrange'
import { clearBoard, pushHistory, redo, replaceBoard, serializeElements, undo } from './boardHistory'
import { addShape } from './newElements'
import { selectAll, setTool } from './selection'
import { setFillColor, setStrokeColor } from './styles'
import { boardWithoutPage } from '../../../../tests/support/boardWithoutPage'
import { pointerDown, pointerMove, pointerUp } from './touch'

type Place = [x: number, y: number]

/**
 * One literal serves as press, move and release, so type stays 'pointerup' unless overridden. The
 * cast hides that only these fields exist: modifier keys read as undefined and count as not
 * pressed. preventDefault has to be there because a press calls it.
 */
function pointer([clientX, clientY]: Place, more: Partial<PointerEvent> = {}): PointerEvent {
  const event = { clientX, clientY, button: 0, pointerId: 1, pointerType: 'mouse', type: 'pointerup', ...more }
  return { ...event, preventDefault() {} } as PointerEvent
}

/**
 * Without any way points the release falls on the press, which makes the call a plain click, as
 * drag(editor, [110, 110]) is below.
 */
function drag(editor: BoardEditor, from: Place, ...way: Place[]): void {
  pointerDown(editor, pointer(from))
  for (const place of way) pointerMove(editor, pointer(place))
  pointerUp(editor, pointer(way.at(-1) ?? from))
}

/**
 * addShape records no history itself, so the single pushHistory makes all boxes of one call one
 * undo step. Nothing gets selected. Each box is 100 wide and 60 high, which the coordinates in the
 * tests rely on.
 */
function addBoxes(editor: BoardEditor, ...places: Place[]): DiagramElement[] {
  const boxes = places.map(([x, y]) => addShape(editor, 'rect', { x, y }, { x: x + 100, y: y + 60 }))
  pushHistory(editor)
  return boxes
}

/**
 * In drawing order, the last one being on top.
 */
const ids = ({ state }: BoardEditor) => state.els.map(({ id }) => id)

test('a short drag makes nothing; a longer one makes a shape, selects it and gives the select tool back', () => {
  const editor = boardWithoutPage()
  const { state } = editor
  setTool(editor, 'r')
  // The drag covers exactly 8, and a gesture has to be longer than that to count, so the tool
  // stays as well.
  drag(editor, [10, 10], [18, 10])
  expect([state.els.length, state.tool]).toEqual([0, 'r'])
  drag(editor, [100, 100], [40, 60])
  expect(state.els).toMatchObject([{ id: 1, x: 100, y: 100, w: -60, h: -40 }])
  expect([state.sel, state.tool]).toEqual([state.els[0], 'v'])
  // Its left side is at the left, however it was drawn.
  drag(editor, [36, 80], [16, 80])
  // The press takes the left handle and first turns the box into x 40, y 60, w 60, h 40. Pulling
  // 20 to the left then gives x 20 and w 80, while the right side stays at 100.
  expect(state.els).toMatchObject([{ x: 20, y: 60, w: 80, h: 40 }])
})

test('a connector attaches at both ends, but never twice to one shape', () => {
  const editor = boardWithoutPage()
  const [one, other] = addBoxes(editor, [0, 0], [300, 0])
  setTool(editor, 'l')
  // The press lies in the first box (0 to 100) and the release in the second (300 to 400); the
  // stop at 200 is over neither.
  drag(editor, [50, 30], [200, 30], [350, 30])
  expect(editor.state.sel).toMatchObject({ startShapeId: one.id, endShapeId: other.id, endHead: 'none' })
  setTool(editor, 'a')
  // Both ends lie inside the first box. The search for an end shape leaves out the start shape, so
  // the arrow ends free.
  drag(editor, [90, 30], [50, 55], [20, 20])
  expect(editor.state.sel).toMatchObject({ startShapeId: one.id, endShapeId: null })
})

test('pen strokes move with the shape under them, and only once', () => {
  const editor = boardWithoutPage()
  const [box] = addBoxes(editor, [100, 100])
  setTool(editor, 'p')
  // The stroke spans 120 to 170 by 120 to 140. Its centre, 145 and 130, is inside the box, and
  // that decides the parent.
  drag(editor, [120, 120], [150, 130], [170, 140])
  const [, stroke] = editor.state.els
  expect(stroke.parentId).toBe(box.id)
  setTool(editor, 'v')
  // This point is in the box but off the stroke, so only the box is selected and the stroke has to
  // follow as its child.
  drag(editor, [190, 150], [290, 150])
  expect([box.x, stroke.x]).toEqual([200, 220])
  selectAll(editor, [box, stroke])
  // Now both are selected. A stroke moved once for itself and once more for its parent would end
  // at 240 instead of 230.
  drag(editor, [290, 150], [300, 150])
  expect([box.x, stroke.x]).toEqual([210, 230])
})

test('a slow hand resizes a text too', () => {
  const editor = boardWithoutPage()
  const text: DiagramElement = { id: 1, type: 'text', x: 100, y: 100, fontSize: 16, _tw: 80, _th: 20 }
  editor.state.els = [text]
  selectAll(editor, [text])
  // Forty moves from 184.5 to 204 pull the side 20 to the right, none of them by more than half a
  // unit. Together they still have to bring the size from 16 to 28.
  drag(editor, [184, 110], ...Array.from({ length: 40 }, (_, n): Place => [184.5 + n / 2, 110]))
  expect(text.fontSize).toBe(28)
})

test('two fingers end a move, which can be undone', () => {
  const editor = boardWithoutPage()
  const [box] = addBoxes(editor, [100, 100])
  const finger = (pointerId: number) => ({ pointerId, pointerType: 'touch' })
  pointerDown(editor, pointer([150, 130], finger(1)))
  pointerMove(editor, pointer([180, 130], finger(1)))
  // The fingers are now 200 apart; the next move makes it 400, which doubles the zoom. The box
  // must stay at 130, where the first finger left it, and that move needs a history step of its
  // own for the undo below.
  pointerDown(editor, pointer([380, 130], finger(2)))
  pointerMove(editor, pointer([580, 130], finger(2)))
  expect(box.x).toBe(130)
  expect(editor.state.zoom).toBe(2)
  undo(editor)
  expect(editor.state.els).toMatchObject([{ x: 100 }])
})

test('colours and moves by key are one step, which is taken back before the last one and comes again', () => {
  const editor = boardWithoutPage()
  const { state } = editor
  const [box] = addBoxes(editor, [100, 100])
  const text: DiagramElement = { id: 2, type: 'text', txt: 'Dom' }
  state.els.push(text)
  pushHistory(editor)
  // Sizes measured for drawing are written into the element without a step, to show that they do
  // not count as a change.
  Object.assign(text, { _tw: 30.5, _th: 22 })
  drag(editor, [110, 110])
  setStrokeColor(editor, '#e03131')
  setFillColor(editor, '#ffec99')
  moved(box, 1, 0)
  // The arrow keys pass the same true. Both colours and the move by 1 then go back with a single
  // undo.
  pushHistory(editor, true)

  undo(editor)
  expect(state.els[0]).toMatchObject({ x: 100, stroke: inkColor, fill: noFill })
  redo(editor)
  expect(state.els[0]).toMatchObject({ x: 101, stroke: '#e03131', fill: '#ffec99' })
  selectAll(editor, [state.els[0]])
  deleteSelection(editor)
  undo(editor)
  expect(state.els[0]).toMatchObject({ x: 101, stroke: '#e03131' })
  // Takes back the colours and the move once more, since the undo before it only restored the
  // deleted box. The next undo removes the text and the last one the box.
  undo(editor)
  // Neither the press that selected the box nor the measured text is a step.
  undo(editor)
  expect(ids(editor)).toEqual([1])
  undo(editor)
  expect(ids(editor)).toEqual([])
})

test('new elements never take an id that an undo brings back', () => {
  const editor = boardWithoutPage()
  addBoxes(editor, [0, 0], [0, 100], [0, 200])
  // Replacing the board is itself a step, so the undo brings ids 1 to 3 back while the counter
  // stands at 0. Counting on from there would give the new box id 1 a second time.
  replaceBoard(editor, [])
  editor.state.nid = 0
  undo(editor)
  const [added] = addBoxes(editor, [0, 300])
  expect(added.id).toBe(4)
})

test('an undo past a load forgets the loaded save, which would otherwise get the other board', () => {
  const editor = boardWithoutPage()
  const { state } = editor
  addBoxes(editor, [0, 0])
  replaceBoard(editor, [{ id: 1, type: 'ellipse' }])
  state.loadedSaveId = 'loaded'
  addBoxes(editor, [0, 100])
  // This only removes the box added after the load, so the board still belongs to the loaded save.
  // The second undo crosses the load itself, and the redo crosses it again in the other direction;
  // both must drop the id.
  undo(editor)
  expect(state.loadedSaveId).toBe('loaded')
  undo(editor)
  expect(state.loadedSaveId).toBeNull()
  state.loadedSaveId = 'first'
  redo(editor)
  expect(state.loadedSaveId).toBeNull()
})

test('a board asks to be saved until it is kept or empty', () => {
  const editor = boardWithoutPage()
  const isUnsaved = () => editor.panel.isUnsaved
  const [box] = addBoxes(editor, [0, 0])
  expect(isUnsaved()).toBe(true)
  // The board counts as kept when its serialized elements equal this text, so the test needs no
  // real save.
  editor.state.keptBoard = serializeElements(editor.state.els)
  pushHistory(editor)
  expect(isUnsaved()).toBe(false)
  selectAll(editor, [box])
  // No pushHistory follows here: the colour change has to mark the board as unsaved by itself.
  setStrokeColor(editor, '#e03131')
  expect(isUnsaved()).toBe(true)
  clearBoard(editor)
  expect(isUnsaved()).toBe(false)
})

test('copies are free of what they were attached to and lie beside it, pasted ones on top of each other', () => {
  const editor = boardWithoutPage()
  const [one, other] = addBoxes(editor, [0, 0], [300, 0])
  setTool(editor, 'a')
  drag(editor, [50, 30], [200, 30], [350, 30])
  selectAll(editor, [one, other, editor.state.els[2]])
  duplicateSelection(editor)
  // Copies lie 20 to the right of their originals. The connector's copy is attached to nothing,
  // even though both of its shapes were copied with it.
  expect(editor.state.multiSel).toMatchObject([{ x: 20 }, { x: 320 }, { startShapeId: null, endShapeId: null }])
  selectAll(editor, [one])
  copySelection(editor)
  pasteClipboard(editor)
  pasteClipboard(editor)
  // The offset counts from the copied element and not from the previous paste, so both land on 20
  // instead of 20 and 40.
  expect(editor.state.els.slice(-2)).toMatchObject([{ x: 20 }, { x: 20 }])
})

test('selected elements come to the front in the order of their selection', () => {
  const editor = boardWithoutPage()
  const [a, b, c] = addBoxes(editor, [0, 0], [0, 100], [0, 200], [0, 300])
  // The ids are 3, 1, 2 in this order, and they keep it at the front. The fourth box is not
  // selected and drops to the back.
  selectAll(editor, [c, a, b])
  bringSelectionToFront(editor)
  expect(ids(editor)).toEqual([4, 3, 1, 2])
  deleteSelection(editor)
  expect(ids(editor)).toEqual([4])
})
