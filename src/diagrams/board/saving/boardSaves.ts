/*
 * Saves the board to a person's diagram saves, loads one back and deletes it. New saves and
 * overwrites both go through `store`, which checks the size, writes, and then notes on the editor
 * which save is loaded and over which version. `overwriteSave` later compares that version with
 * the stored one to notice a change made elsewhere. Failed writes and deletions end as a message
 * rather than an exception.
 */
import type { Stored } from '@/core/database/documents'
import { newId } from '@/core/database/ids'
import { diagramSavesPath } from '@/core/database/paths'
import type { DiagramSave } from '@/core/records/diagrams'
import { translate } from '@/core/texts/text'
import { longerTexts } from '@/core/limits/textLimits'
import { errorMessage } from '@/core/texts/userError'
import { addDocument, db, deleteDocument, setDocument } from '@/platform/database'
import { setAiToast } from '@/ui/aiToast'
import { askConfirm } from '@/ui/askConfirm'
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
  // A name of blanks counts as none. The same `now` gives the default name and `createdAt`, so the
  // two agree.
  const name = typedName.trim() || defaultName(now)
  return store(editor, name, now, (save) => addDocument(db, diagramSavesPath(uid), save))
}

/**
 * Writes the loaded save again, even one that was deleted meanwhile. What another device has saved under it since stays:
 * then the board can be kept beside it. `stored` is the save as it is now.
 */
export async function overwriteSave(
  editor: BoardEditor,
  uid: string,
  typedName: string,
  stored: Stored<DiagramSave> | undefined,
  now = new Date(),
): Promise<boolean> {
  const { loadedSaveId: id, loadedOver: over } = editor.state
  // With no loaded save there is nothing to overwrite, and no message is shown.
  if (!id || !over) return false
  const name = typedName.trim() || stored?.name || editor.panel.loadedSave?.name || 'Diagram'
  // Every save sets `createdAt` anew, so it serves as the version. Loaded at 100 and saved
  // elsewhere at 150, the two differ and the person is asked. For a deleted save `stored` is
  // undefined, which skips the question.
  if (stored && stored.createdAt !== over.version) {
    const message = translate('diagramEditor.zmienionyGdzieIndziej', { name: stored.name })
    const isWanted = await askConfirm({ message, confirmLabel: translate('diagramEditor.saveAsNew') })
    // A typed name is kept as it is; otherwise 'Plan' becomes 'Plan (2)'. Declining gives false
    // and writes nothing.
    return isWanted && saveBoardAsNew(editor, uid, typedName.trim() || `${name} (2)`, now)
  }
  return store(editor, name, now, async (save) => {
    await setDocument(db, diagramSavesPath(uid, id), { ...save, over }, { merge: true })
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
  // Remembered before the wait, to tell afterwards whether the same board is still open.
  const { origin } = state
  const elements = serializeElements(state.els)
  // The limit applies to the serialized text, not to the number of elements; a text of exactly
  // that length still passes.
  if (elements.length > longerTexts.board) {
    report(translate('diagramEditor.tooLargeError'))
    return false
  }
  try {
    const id = await write({ name, createdAt: now.getTime(), elementCount: state.els.length, elements })
    // Another board may have taken its place meanwhile.
    if (state.origin !== origin) return true
    // Must be the very time written as `createdAt`, or the next overwrite would take this device's
    // own save for a foreign one.
    noteLoaded(editor, id, now.getTime())
    show(editor, { loadedSave: { id, name } })
    // The text from before the write, since that is what was stored; elements drawn during the
    // wait are not part of it.
    noteKept(editor, elements)
    return true
  } catch (error) {
    report(translate('diagramEditor.saveError', { error: errorMessage(error) }))
    return false
  }
}

function noteLoaded({ state }: BoardEditor, id: string, version: number): void {
  // Several saves that wait for a connection are one drawing, should another device have come first.
  const keepAs = (state.loadedSaveId === id && state.loadedOver?.keepAs) || newId()
  Object.assign(state, { loadedSaveId: id, loadedOver: { version, keepAs } })
}

export function loadSave(editor: BoardEditor, save: Stored<DiagramSave>): void {
  // Read before anything is replaced, so an unreadable save leaves the current board as it was.
  const elements = readElements(save.elements)
  if (!elements) return report(translate('sek.DiagramEditor.zapisNieczytelny', { name: save.name }))
  replaceBoard(editor, elements)
  const { state } = editor
  // Raised to the highest id loaded, never lowered: 4 with the ids 2 and 9 gives 9. Elements
  // without an id count as 0.
  state.nid = Math.max(state.nid, ...elements.map(({ id }) => id || 0))
  noteLoaded(editor, save.id, save.createdAt)
  show(editor, { loadedSave: { id: save.id, name: save.name }, isSavesOpen: false })
  noteKept(editor, serializeElements(elements))
  fitToContent(editor)
}

export async function deleteSave(editor: BoardEditor, uid: string, id: string): Promise<void> {
  try {
    await deleteDocument(db, diagramSavesPath(uid, id))
    // Looked up after the deletion, so a board loaded during the wait keeps its link to its own
    // save.
    if (editor.state.loadedSaveId !== id) return
    forgetSave(editor)
    noteKept(editor, '[]')
  } catch (error) {
    report(translate('sek.DiagramEditor.bladUsuwania', { error: errorMessage(error) }))
  }
}
