/*
 * Edits one note on a full screen, as a draft that NoteEditor changes through setEdited. The draft
 * starts from an editable form of the given note, or of an empty one. save and back both go
 * through store and close the sheet only when it gives true; they differ in what follows a
 * failure. remove does not store the draft first but closes under the same condition.
 */
import { Trash2 } from 'lucide-react'
import { useRef, useState } from 'react'
import { changedValues } from '@/core/merging/changedValues'
import { Button } from '@/ui/Button'
import { useText } from '@/ui/useText'
import type { NotebookProps, StoredNote } from './notebookProps'
import { NoteEditor, type NoteEditorHandle } from './NoteEditor'
import { editableNote, noteToStore } from './noteEdits'
import { emptyNote, noteHasContent } from './noteTools'
import { NoteWindow } from './NoteWindow'
import { reportWrite } from './reportWrite'

interface Props {
  /** None for a new note. */
  note?: StoredNote
  notebook: NotebookProps
  onClose: () => void
}

/** The open note of the phone app. Leaving it saves it, by whichever button. */
export function NoteSheet({ note, notebook, onClose }: Props) {
  const { onSaveNote, onUpdateNote, onDeleteNote, onAnalyzeAI, isAiProcessing, setAiToast, requestConfirm } = notebook
  const { t } = useText('notes')
  // State without a setter: it stays the note as it was opened, even if the note prop changes
  // later. An update sends it along as the earlier version, and remove measures the draft against
  // it.
  const [original] = useState(() => editableNote(note ?? emptyNote))
  const [edited, setEdited] = useState(original)
  const editor = useRef<NoteEditorHandle>(null)

  async function store() {
    if (note) return reportWrite(onUpdateNote(note.id, noteToStore(edited), original), setAiToast)
    // A new note without content counts as stored. Nothing is written, and the sheet closes
    // without a question.
    return !noteHasContent(edited) || reportWrite(onSaveNote(noteToStore(edited)), setAiToast, t('toastCreated'))
  }

  async function save() {
    // After a failed write the sheet stays open with the draft in it, so the person can try again.
    if (await store()) onClose()
  }

  /** A note that cannot be stored must not hold the person on this sheet for good. */
  async function back() {
    if (await store()) onClose()
    else requestConfirm(t('confirmUnsaved'), onClose, 'danger')
  }

  async function remove(noteId: string) {
    // What was changed on this sheet but not stored is handed over with the deletion, as the
    // difference between the draft and the opened note.
    if (await reportWrite(onDeleteNote(noteId, changedValues(original, noteToStore(edited))), setAiToast)) onClose()
  }

  return (
    <NoteWindow
      fullScreen
      label={note ? t('editorEditMode') : t('createNew')}
      onEscape={() => void editor.current?.back()}
    >
      <NoteEditor
        ref={editor}
        hideMail
        className="flex-1 [&_.input-area]:min-h-[50dvh]"
        isEditing={note !== undefined}
        noteData={edited}
        onChange={setEdited}
        onClose={save}
        onCancel={back}
        onAnalyzeAI={onAnalyzeAI}
        isAiProcessing={isAiProcessing}
        setAiToast={setAiToast}
      />
      {note && (
        <div className="border-t p-2">
          <Button block variant="danger-quiet" icon={Trash2} onClick={() => remove(note.id)}>
            {t('delete')}
          </Button>
        </div>
      )}
    </NoteWindow>
  )
}
