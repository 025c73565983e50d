// What can be done with the selected elements: copies, deletion, their order.
import type { DiagramElement } from '@/core/records/diagrams'
import { loadPictures } from '../drawing/loadPictures'
import type { BoardEditor } from '../model/boardEditor'
import { isConnector } from '../model/boxes'
import { pushHistory } from './boardHistory'
import { selectAll, selectedElements, selectNothing } from './selection'

const copyOffset = 20

/**
 * With nothing selected the earlier clipboard stays. The clone keeps later edits of the elements
 * out of it.
 */
export function copySelection({ state }: BoardEditor): void {
  const selected = selectedElements(state)
  if (selected.length === 0) return
  state.clipboard = structuredClone(selected)
  state.copiedElsewhere = false
}

/**
 * addCopies clones the clipboard again, so editing what was pasted does not alter the next paste.
 */
export const pasteClipboard = (editor: BoardEditor) => addCopies(editor, editor.state.clipboard)
export const duplicateSelection = (editor: BoardEditor) => addCopies(editor, selectedElements(editor.state))

function addCopies(editor: BoardEditor, sources: readonly DiagramElement[]): void {
  if (sources.length === 0) return
  const { state } = editor
  const copies = sources.map((source) => {
    const copy = structuredClone(source)
    // nid holds the last id given out, so it is raised first: from 7, the copies get 8, 9 and so
    // on.
    copy.id = ++state.nid
    if (!isConnector(copy)) return moved(copy, copyOffset, copyOffset)
    // Otherwise the copied connector would still hang on the shapes of the original. Its stored
    // ends are shifted and stand free.
    const free = { startShapeId: null, startAnchor: null, endShapeId: null, endAnchor: null }
    return Object.assign(moved(copy, copyOffset, copyOffset), free)
  })
  state.els.push(...copies)
  loadPictures(editor)
  selectAll(editor, copies)
  // The history entry is made from state.els, so the copies have to be in it by now.
  pushHistory(editor)
  editor.redraw()
}

/** Moves an element; of a connector, the stored ends. */
export function moved(element: DiagramElement, dx: number, dy: number): DiagramElement {
  // Changes the element itself and returns the same object, which is why addCopies clones first.
  // Missing coordinates count as 0.
  if (isConnector(element)) {
    const { x1 = 0, y1 = 0, x2 = 0, y2 = 0 } = element
    return Object.assign(element, { x1: x1 + dx, y1: y1 + dy, x2: x2 + dx, y2: y2 + dy })
  }
  return Object.assign(element, { x: (element.x ?? 0) + dx, y: (element.y ?? 0) + dy })
}

export function deleteSelection(editor: BoardEditor): void {
  const { state } = editor
  const selected = state.multiSel.length > 0 ? state.multiSel : selectedElements(state)
  if (selected.length === 0) return
  // Elements are matched by identity, not by id, so the selection must hold the very objects that
  // are in els.
  state.els = state.els.filter((element) => !selected.includes(element))
  selectNothing(editor)
  pushHistory(editor)
  editor.redraw()
}

/**
 * renderBoard draws els from first to last, so the end of the list is the front.
 */
export const bringSelectionToFront = (editor: BoardEditor) =>
  reorder(editor, (others, selected) => [...others, ...selected])

export const sendSelectionToBack = (editor: BoardEditor) =>
  reorder(editor, (others, selected) => [...selected, ...others])

function reorder(
  editor: BoardEditor,
  order: (others: DiagramElement[], selected: DiagramElement[]) => DiagramElement[],
): void {
  const { state } = editor
  const selected = selectedElements(state)
  if (selected.length === 0) return
  state.els = order(
    state.els.filter((element) => !selected.includes(element)),
    selected,
  )
  pushHistory(editor)
  editor.redraw()
}

/** One step up or down. Selected elements do not change places with each other. */
export function moveSelectionLayer(editor: BoardEditor, step: 1 | -1): void {
  const { els } = editor.state
  const selected = selectedElements(editor.state)
  if (selected.length === 0) return
  // The one furthest in the direction of the step goes first and clears the way. With A, B, C, D,
  // A and B selected and step 1, B passes C, then A passes C, giving C, A, B, D. The other way
  // round, A would be stopped by B and left behind.
  const places = selected.map((element) => els.indexOf(element)).toSorted((a, b) => (b - a) * step)
  for (const place of places) {
    const other = els[place + step]
    // At either end of the list there is no neighbour, and the element stays where it is.
    if (!other || selected.includes(other)) continue
    els[place + step] = els[place]
    els[place] = other
  }
  pushHistory(editor)
  editor.redraw()
}
