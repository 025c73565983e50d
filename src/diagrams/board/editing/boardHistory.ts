import type { DiagramElement } from '@/core/records/diagrams'
import { loadPictures } from '../drawing/loadPictures'
import { type BoardEditor, show } from '../model/boardEditor'
import { selectNothing } from './selection'

const mostEntries = 60

export function serializeElements(elements: readonly DiagramElement[]): string {
  return JSON.stringify(elements)
}

/** Null for a text that holds no board. */
export function readElements(board: string): DiagramElement[] | null {
  try {
    const elements: unknown = JSON.parse(board)
    const isBoard = Array.isArray(elements) && elements.every((element) => typeof element?.type === 'string')
    return isBoard ? (elements as DiagramElement[]) : null
  } catch {
    return null
  }
}

/** How large a text is, only drawing it tells: that is no change. */
const withoutSizes = (board: string) => board.replace(/,"_t[wh]":[^,}]+/g, '')

/**
 * A press that changed nothing makes no step, or undo would seem to do nothing. Small changes, such as colours and moves
 * by key, make one step together.
 */
export function pushHistory(editor: BoardEditor, isSmall = false): void {
  const { state } = editor
  const entry = { board: serializeElements(state.els), origin: state.origin, isSmall }
  const last = state.hist[state.hIdx]
  if (entry.origin !== last.origin || withoutSizes(entry.board) !== withoutSizes(last.board)) {
    const kept = isSmall && last.isSmall ? state.hIdx : state.hIdx + 1
    state.hist = [...state.hist.slice(0, kept), entry].slice(-mostEntries)
    state.hIdx = state.hist.length - 1
  }
  noteUnsaved(editor, entry.board)
}

function noteUnsaved(editor: BoardEditor, board: string): void {
  const { els, keptBoard } = editor.state
  show(editor, { isUnsaved: els.length > 0 && board !== keptBoard })
}

/** The board is stored somewhere, or as easily had again. */
export function noteKept(editor: BoardEditor, board: string): void {
  editor.state.keptBoard = board
  noteUnsaved(editor, serializeElements(editor.state.els))
}

export const undo = (editor: BoardEditor) => step(editor, -1)
export const redo = (editor: BoardEditor) => step(editor, 1)

function step(editor: BoardEditor, by: 1 | -1): void {
  const { state } = editor
  const entry = state.hist[state.hIdx + by]
  if (!entry) return
  state.hIdx += by
  Object.assign(state, { els: readElements(entry.board) ?? [], isDown: false, dragMode: null, snapGuides: null })
  state.nid = Math.max(state.nid, highestId(state.els))
  // What was loaded is another board than the one before it, and must not be written over that one's save.
  if (entry.origin !== state.origin) forgetSave(editor)
  state.origin = entry.origin
  loadPictures(editor)
  selectNothing(editor)
  noteUnsaved(editor, entry.board)
  editor.redraw()
}

export function highestId(elements: readonly DiagramElement[]): number {
  return elements.reduce((highest, { id }) => Math.max(highest, id || 0), 0)
}

export function forgetSave(editor: BoardEditor): void {
  editor.state.loadedSaveId = null
  show(editor, { loadedSave: null })
}

/** Puts another board in the place of this one, which can be undone. */
export function replaceBoard(editor: BoardEditor, elements: DiagramElement[]): void {
  const { state } = editor
  state.els = elements
  // Never one that was used before: after an undo two boards would pass for one.
  state.origin = Math.max(...state.hist.map(({ origin }) => origin)) + 1
  forgetSave(editor)
  selectNothing(editor)
  loadPictures(editor)
  pushHistory(editor)
  editor.redraw()
}

export function clearBoard(editor: BoardEditor): void {
  replaceBoard(editor, [])
}
