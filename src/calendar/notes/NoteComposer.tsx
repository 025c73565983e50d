/*
 * Holds the draft of a new note, from the bar through the open editor to the write. While the
 * editor is open, each change is also kept under the user's e-mail address, and a successful save
 * or a discard forgets that copy. The editor's save button and a press outside lead to `store`,
 * its back button to `discard`. A failed write leaves the draft as it is and shows the editor.
 */
import { ListChecks, Mic, Plus } from 'lucide-react'
import { type ReactNode, useEffect, useRef, useState } from 'react'
import { useBusy } from '@/ui/useBusy'
import { useText } from '@/ui/useText'
import type { NotebookProps } from './notebookProps'
import { NoteEditor, type NoteEditorHandle } from './NoteEditor'
import { noteToStore } from './noteEdits'
import { emptyNote, noteHasContent } from './noteTools'
import { reportWrite } from './reportWrite'
import { forgetDraft, keepDraft, restoreDraft } from './storedDraft'
import { usePressOutside } from './usePressOutside'

interface Props extends Pick<
  NotebookProps,
  'onSaveNote' | 'onAnalyzeAI' | 'isAiProcessing' | 'setAiToast' | 'requestConfirm'
> {
  userEmail: string
  /** Stands beside the bar while the editor is closed. */
  children: ReactNode
}

/** The bar that opens into the editor of a new note. A press anywhere else saves the note. */
export function NoteComposer({
  userEmail,
  onSaveNote,
  onAnalyzeAI,
  isAiProcessing,
  setAiToast,
  requestConfirm,
  children,
}: Props) {
  const { t } = useText('notes')
  // Read once, on the first render. A restored draft does not open the editor: it waits behind the
  // bar until that is pressed.
  const [draft, setDraft] = useState(() => restoreDraft(userEmail))
  const [isOpen, setIsOpen] = useState(false)
  const [isAsking, setIsAsking] = useState(false)
  const [, onceAtATime] = useBusy()
  const editor = useRef<NoteEditorHandle>(null)
  const bar = useRef<HTMLButtonElement>(null)

  useEffect(() => {
    // Nothing is kept while the editor is closed; otherwise the empty draft from `close` would be
    // stored again right after `forgetDraft`.
    if (isOpen) keepDraft(draft, userEmail)
  }, [isOpen, draft, userEmail])

  // The closed editor takes the focus with it, unless the person has put it somewhere else.
  useEffect(() => {
    // When a focused element leaves the page, `document.body` becomes the active element. Anything
    // else there means that the focus has already moved on.
    const returnFocus = () => document.activeElement === document.body && bar.current?.focus({ preventScroll: true })
    // Returned as the effect's cleanup, it runs once the bar has replaced the editor and its ref
    // is set.
    if (isOpen) return () => void returnFocus()
  }, [isOpen])

  function close() {
    setDraft(emptyNote)
    setIsOpen(false)
    setIsAsking(false)
    forgetDraft(userEmail)
  }

  // An empty draft counts as done without a write. Opening the editor after a failure matters when
  // the save came from the closed bar, where the draft could not be seen.
  async function store() {
    const isDone =
      !noteHasContent(draft) || (await reportWrite(onSaveNote(noteToStore(draft)), setAiToast, t('toastCreated')))
    if (isDone) close()
    else setIsOpen(true)
  }

  const save = () => onceAtATime(store)

  function discard() {
    if (!noteHasContent(draft)) return close()
    // Set before the question appears, because a press on its buttons may count as one outside the
    // editor and would save the very note that is being discarded. Answering no clears it, and so
    // does `close`.
    setIsAsking(true)
    requestConfirm(t('confirmDraft'), close, 'danger', () => setIsAsking(false))
  }

  // An open editor is saved through its handle, so the last dictated words get in first. With the
  // bar closed there is no editor, and a restored draft is stored directly if it has content.
  const area = usePressOutside(() => {
    if (isAsking) return
    if (editor.current) void editor.current.save()
    else if (noteHasContent(draft)) void save()
  })

  if (isOpen) {
    return (
      <div {...area} className="animate-appear">
        <NoteEditor
          ref={editor}
          className="rounded-lg border"
          noteData={draft}
          onChange={setDraft}
          onClose={save}
          onCancel={discard}
          onAnalyzeAI={onAnalyzeAI}
          isAiProcessing={isAiProcessing}
          setAiToast={setAiToast}
        />
      </div>
    )
  }

  return (
    <div className="flex gap-2 narrow:flex-col">
      <button
        {...area}
        ref={bar}
        type="button"
        className="flex h-touch items-center gap-2.5 rounded-md border border-line-field px-3.5 text-muted transition-colors hover:border-muted @2xl/area:flex-1"
        onClick={() => setIsOpen(true)}
      >
        <Plus className="text-accent-text" />
        <span className="flex-1 text-left">{t('createNew')}</span>
        <ListChecks className="text-faint" />
        <Mic className="text-faint" />
      </button>
      {children}
    </div>
  )
}
