/*
 * Translates key presses and pastes into board actions, provided the board is visible and nothing
 * else claims the keyboard. Plain keys for deleting, tools and the view are tried first, then
 * commands, layers and arrows, for which the browser's own reaction is suppressed. A paste can
 * come either from the key or from the browser's paste event, and copiedElsewhere decides which of
 * them uses the board's own clipboard.
 */
import { type BoardEditor, show } from '../model/boardEditor'
import type { Tool } from '../model/presets'
import {
  bringSelectionToFront,
  copySelection,
  deleteSelection,
  duplicateSelection,
  moved,
  moveSelectionLayer,
  pasteClipboard,
  sendSelectionToBack,
} from './arrange'
import { pushHistory, redo, undo } from './boardHistory'
import { pastePicture } from './insertPicture'
import { selectedElements, selectNothing, setTool } from './selection'
import { fitToContent, zoomToSelection } from './view'

/**
 * Each letter is passed on as the tool itself. Capitals do not match.
 */
const toolKeys = 'vreatldhpm'
const arrowSteps: Record<string, [number, number]> = {
  ArrowLeft: [-1, 0],
  ArrowRight: [1, 0],
  ArrowUp: [0, -1],
  ArrowDown: [0, 1],
}
const fastStep = 10

/** What uses the keys for itself: fields, lists, and windows that lie over the board. */
const othersKeys =
  'input, textarea, select, [contenteditable="true"], [role=combobox], [role=listbox], [role=menu], [role=dialog], [role=alertdialog]'

/** Its keys and pastes belong to a board only while it is seen and nothing else has them. */
function hearsKeys({ canvas, textEdit }: BoardEditor): boolean {
  // The width is 0 while the canvas is not displayed, for instance on a hidden tab.
  return canvas.offsetWidth > 0 && !textEdit && !document.activeElement?.closest(othersKeys)
}

export function keyboardShortcuts(editor: BoardEditor, event: KeyboardEvent): void {
  const { state } = editor
  if (event.defaultPrevented || !hearsKeys(editor)) return
  const { key, ctrlKey, metaKey } = event
  const hasSelection = selectedElements(state).length > 0

  if ((key === 'Delete' || key === 'Backspace') && hasSelection) deleteSelection(editor)
  else if (key.length === 1 && toolKeys.includes(key) && !ctrlKey && !metaKey) setTool(editor, key as Tool)
  else if (key === 'Escape') {
    selectNothing(editor)
    show(editor, { isSavesOpen: false, contextMenu: null })
    editor.redraw()
  } else if (key === 'f' || key === 'F') fitToContent(editor)
  else if (key === '2' && hasSelection) zoomToSelection(editor)
  else if (runsCommand(editor, event, hasSelection)) event.preventDefault()
}

/** Those that the browser must not answer as well. */
function runsCommand(editor: BoardEditor, event: KeyboardEvent, hasSelection: boolean): boolean {
  const { state } = editor
  const { key, shiftKey } = event
  // On a Mac it is Cmd.
  const ctrlKey = event.ctrlKey || event.metaKey
  if (hasSelection && key === ']') {
    if (ctrlKey) moveSelectionLayer(editor, 1)
    else bringSelectionToFront(editor)
    return true
  }
  if (hasSelection && key === '[') {
    if (ctrlKey) moveSelectionLayer(editor, -1)
    else sendSelectionToBack(editor)
    return true
  }
  // Checked after the brackets and before the arrows. Without Ctrl or Cmd this is false and the
  // key goes on to the arrows.
  const command = ctrlKey && commands[key]
  if (command) {
    // A picture copied elsewhere comes with the browser's own paste, right after the key.
    if (command === pasteClipboard && (state.copiedElsewhere || state.clipboard.length === 0)) return false
    command(editor)
    return true
  }
  const step = arrowSteps[key]
  if (!step || !state.sel) return false
  // Shift and ArrowUp give 0 and -10.
  const [dx, dy] = step.map((by) => by * (shiftKey ? fastStep : 1))
  moved(state.sel, dx, dy)
  // With true, moves by key and colour changes can share one undo step.
  pushHistory(editor, true)
  editor.redraw()
  return true
}

const commands: Record<string, (editor: BoardEditor) => void> = {
  z: undo,
  y: redo,
  Y: redo,
  d: duplicateSelection,
  c: copySelection,
  C: copySelection,
  v: pasteClipboard,
  V: pasteClipboard,
}

/**
 * Completes the key press that runsCommand left to the browser. A picture wins; without one, the
 * board's own clipboard is used, but only if copiedElsewhere is set, as otherwise the key has
 * already pasted it.
 */
export function pasteOnBoard(editor: BoardEditor, event: ClipboardEvent): void {
  if (!hearsKeys(editor)) return
  if (pastePicture(editor, event)) event.preventDefault()
  else if (editor.state.copiedElsewhere) pasteClipboard(editor)
}
