import { pixelRatio } from '../drawing/renderBoard'
import { type BoardEditor, show } from '../model/boardEditor'
import { isShape } from '../model/boxes'
import { shapeAt } from '../model/geometry'
import { insertPicture } from './insertPicture'
import { keyboardShortcuts, pasteOnBoard } from './keyboard'
import { showContextMenu } from './pointer'
import { boardDoubleClick, commitTextEditor } from './textEditor'
import { pointerDown, pointerMove, pointerUp, pointerUpInWindow } from './touch'
import { fitCanvas, screenToWorld, wheelZoom } from './view'

/** Puts the board into the room that the page has for it. Gives what takes it out again. */
export function attachBoard(editor: BoardEditor, room: HTMLElement): () => void {
  const { canvas, state } = editor
  const listening = new AbortController()
  const { signal } = listening

  canvas.style.touchAction = 'none'
  canvas.addEventListener('pointerdown', (event) => press(editor, event), { signal })
  // A finger that draws downwards does not pull the page, which would load it anew.
  canvas.addEventListener('touchstart', (event) => event.stopPropagation(), { signal, passive: true })
  canvas.addEventListener('pointermove', (event) => pointerMove(editor, event), { signal })
  canvas.addEventListener('pointerup', (event) => pointerUp(editor, event), { signal })
  canvas.addEventListener('pointercancel', (event) => pointerUp(editor, event), { signal })
  canvas.addEventListener('dblclick', (event) => boardDoubleClick(editor, event), { signal })
  canvas.addEventListener('contextmenu', (event) => showContextMenu(editor, event), { signal })
  canvas.addEventListener('wheel', (event) => wheelZoom(editor, event), { signal, passive: false })
  canvas.addEventListener('dragover', (event) => event.preventDefault(), { signal })
  canvas.addEventListener('drop', (event) => dropPicture(editor, event), { signal })

  addEventListener('pointerup', (event) => pointerUpInWindow(editor, event), { signal })
  addEventListener('pointercancel', (event) => pointerUpInWindow(editor, event), { signal })
  addEventListener('keydown', (event) => keyboardShortcuts(editor, event), { signal })
  addEventListener('paste', (event) => pasteOnBoard(editor, event), { signal })
  addEventListener('blur', () => (state.copiedElsewhere = true), { signal })

  room.append(canvas)
  const observer = new ResizeObserver(() => fitCanvas(editor, room, pixelRatio()))
  observer.observe(room)

  return () => {
    commitTextEditor(editor)
    listening.abort()
    observer.disconnect()
    canvas.remove()
    show(editor, { contextMenu: null })
  }
}

/** The press takes the mouse's own events away, and with them what would bring the keys back from a field. */
function press(editor: BoardEditor, event: PointerEvent): void {
  if (!editor.textEdit && document.activeElement instanceof HTMLElement) document.activeElement.blur()
  pointerDown(editor, event)
}

/** A picture fills the shape on which it is let go. */
function dropPicture(editor: BoardEditor, event: DragEvent): void {
  event.preventDefault()
  const file = event.dataTransfer?.files[0]
  if (!file) return
  const shape = shapeAt(screenToWorld(editor, event), editor.state.els)
  void insertPicture(editor, file, shape && isShape(shape) ? shape : null)
}
