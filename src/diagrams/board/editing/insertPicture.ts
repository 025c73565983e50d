/*
 * Turns an image file into a JPEG data address and puts it on the board, either into a given shape
 * or as a new element in the middle of the view. A paste looks for the file in the clipboard and
 * goes the same way as a chosen file, ending in one history step and a redraw.
 */
import type { DiagramElement } from '@/core/records/diagrams'
import { drawScaled } from '@/platform/images'
import { setAiToast } from '@/ui/aiToast'
import { translate } from '@/core/texts/text'
import { loadPictures } from '../drawing/loadPictures'
import type { BoardEditor } from '../model/boardEditor'
import { isShape } from '../model/boxes'
import { pushHistory } from './boardHistory'
import { addElement } from './newElements'
import { selectElement } from './selection'
import { centreOfView } from './view'

const storedSide = 900
const shownSide = 320
const jpegQuality = 0.82

/** The shape that a chosen or pasted picture fills; without one it becomes an element of its own. */
export function pictureTarget({ state }: BoardEditor): DiagramElement | null {
  return state.sel && isShape(state.sel) ? state.sel : null
}

export async function insertPicture(editor: BoardEditor, file: File, target: DiagramElement | null): Promise<void> {
  if (!file.type.startsWith('image/')) return
  let canvas: HTMLCanvasElement
  try {
    canvas = (await drawScaled(file, { maxWidth: storedSide, maxHeight: storedSide })).canvas
  } catch {
    // An unreadable picture ends here, before the board or its history has been touched.
    setAiToast({ type: 'error', message: translate('sek.DiagramEditor.obrazNieczytelny') })
    return
  }
  const { state } = editor
  const address = canvas.toDataURL('image/jpeg', jpegQuality)
  if (target) {
    target.image = address
  } else {
    // Large pictures shrink and small ones keep their size: a canvas of 900 by 600 is shown at 320
    // by 213, one of 200 by 100 as it is.
    const scale = Math.min(1, shownSide / Math.max(canvas.width, canvas.height))
    const [w, h] = [Math.round(canvas.width * scale), Math.round(canvas.height * scale)]
    const { x, y } = centreOfView(state)
    state.multiSel = []
    selectElement(editor, addElement(editor, { type: 'image', x: x - w / 2, y: y - h / 2, w, h, src: address }))
  }
  loadPictures(editor)
  pushHistory(editor)
  editor.redraw()
}

export function pastePicture(editor: BoardEditor, { clipboardData }: ClipboardEvent): boolean {
  const picture = [...(clipboardData?.items ?? [])].find(({ type }) => type.startsWith('image/'))?.getAsFile()
  // Not awaited, because the caller must know at once whether to hold back the browser's paste.
  // The target is settled now, so a later change of selection does not matter.
  if (picture) void insertPicture(editor, picture, pictureTarget(editor))
  return !!picture
}
