import type { Stored } from '@/core/database/documents'
import { diagramSavesPath } from '@/core/paths'
import type { DiagramSave } from '@/core/records/diagrams'
import { translate } from '@/core/text'
import { longerTexts } from '@/core/textLimits'
import { errorMessage } from '@/core/userError'
import { addDocument, db, deleteDocument, setDocument } from '@/platform/database'
import { setAiToast } from '@/ui/aiToast'
import { forgetSave, noteKept, readElements, replaceBoard, serializeElements } from '../editing/boardHistory'
import { fitToContent } from '../editing/view'
import { type BoardEditor, show } from '../model/boardEditor'

/** A message that waits until it is closed. */
function report(message: string): void {
  setAiToast({ type: 'error', message, stays: true })
}

function defaultName(now: Date): string {
  const time = now.toLocaleTimeString('pl-PL', { hour: '2-digit', minute: '2-digit' })
  return `Diagram ${now.toLocaleDateString('pl-PL')} ${time}`
}

export function saveBoardAsNew(
  editor: BoardEditor,
  uid: string,
  typedName: string,
  now = new Date(),
): Promise<boolean> {
  const name = typedName.trim() || defaultName(now)
  return store(editor, name, now, (save) => addDocument(db, diagramSavesPath(uid), save))
}

/** Writes the loaded save again, even one that was deleted meanwhile. */
export async function overwriteSave(
  editor: BoardEditor,
  uid: string,
  typedName: string,
  storedName: string | undefined,
  now = new Date(),
): Promise<boolean> {
  const id = editor.state.loadedSaveId
  if (!id) return false
  const name = typedName.trim() || storedName || 'Diagram'
  return store(editor, name, now, async (save) => {
    await setDocument(db, diagramSavesPath(uid, id), save, { merge: true })
    return id
  })
}

/** Gives whether the board is saved; otherwise a message has said why not. */
async function store(
  editor: BoardEditor,
  name: string,
  now: Date,
  write: (save: DiagramSave) => Promise<string>,
): Promise<boolean> {
  const { state } = editor
  const { origin } = state
  const elements = serializeElements(state.els)
  if (elements.length > longerTexts.board) {
    report(translate('diagramEditor.tooLargeError'))
    return false
  }
  try {
    const id = await write({ name, createdAt: now.getTime(), elementCount: state.els.length, elements })
    // Another board may have taken its place meanwhile.
    if (state.origin !== origin) return true
    state.loadedSaveId = id
    show(editor, { loadedSave: { id, name } })
    noteKept(editor, elements)
    return true
  } catch (error) {
    report(translate('diagramEditor.saveError', { error: errorMessage(error) }))
    return false
  }
}

export function loadSave(editor: BoardEditor, save: Stored<DiagramSave>): void {
  const elements = readElements(save.elements)
  if (!elements) return report(translate('sek.DiagramEditor.zapisNieczytelny', { name: save.name }))
  replaceBoard(editor, elements)
  const { state } = editor
  state.nid = Math.max(state.nid, ...elements.map(({ id }) => id || 0))
  state.loadedSaveId = save.id
  show(editor, { loadedSave: { id: save.id, name: save.name }, isSavesOpen: false })
  noteKept(editor, serializeElements(elements))
  fitToContent(editor)
}

export async function deleteSave(editor: BoardEditor, uid: string, id: string): Promise<void> {
  try {
    await deleteDocument(db, diagramSavesPath(uid, id))
    if (editor.state.loadedSaveId !== id) return
    forgetSave(editor)
    noteKept(editor, '[]')
  } catch (error) {
    report(translate('sek.DiagramEditor.bladUsuwania', { error: errorMessage(error) }))
  }
}
