/*
 * Edits a stored note in a window, on a copy. Two states carry the work: the original as it was on
 * opening, and the edited note that the editor changes. Saving passes both to `onUpdateNote` and
 * closes the window only after a successful write. Going back compares the two and asks before
 * changes are lost; Escape takes the same way through the editor's handle.
 */
import { useRef, useState } from 'react'
import { useText } from '@/ui/useText'
import type { NotebookProps, StoredNote } from './notebookProps'
import { NoteEditor, type NoteEditorHandle } from './NoteEditor'
import { editableNote, noteToStore } from './noteEdits'
import { NoteWindow } from './NoteWindow'
import { reportWrite } from './reportWrite'

interface Props {
  note: StoredNote
  notebook: NotebookProps
  onClose: () => void
}

/** Changes stay in the window until they are saved. */
export function NoteEditWindow({ note, notebook, onClose }: Props) {
  const { onUpdateNote, onAnalyzeAI, isAiProcessing, setAiToast, requestConfirm } = notebook
  const { t } = useText('notes')
  // State without a setter: if `note` changes while the window is open, the starting point for
  // comparing and saving stays the same.
  const [original] = useState(() => editableNote(note))
  const [edited, setEdited] = useState(original)
  const editor = useRef<NoteEditorHandle>(null)

  async function save() {
    const write = onUpdateNote(note.id, noteToStore(edited), original)
    if (await reportWrite(write, setAiToast, t('toastSaved'))) onClose()
  }

  function cancel() {
    // Compares contents, not objects: a word typed and deleted again leaves equal JSON, and the
    // window closes without a question.
    if (JSON.stringify(edited) === JSON.stringify(original)) onClose()
    else requestConfirm(t('confirmUnsaved'), onClose, 'danger')
  }

  return (
    <NoteWindow label={t('editorEditMode')} onEscape={() => void editor.current?.back()}>
      <NoteEditor
        ref={editor}
        isEditing
        noteData={edited}
        onChange={setEdited}
        onClose={save}
        onCancel={cancel}
        onAnalyzeAI={onAnalyzeAI}
        isAiProcessing={isAiProcessing}
        setAiToast={setAiToast}
      />
    </NoteWindow>
  )
}
