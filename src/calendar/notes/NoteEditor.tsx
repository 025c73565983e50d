/*
 * Builds the editor around a note that it does not hold: the note comes in as `noteData`, and
 * changes go out through `onChange` as functions of the current note. Saving, going back,
 * analysing and generating an e-mail pass through `withLastWords`, which lets the dictation finish
 * and then works with the newest props. Saving and going back also share one busy state, which
 * makes the fields inert meanwhile. The e-mail panel is offered for text notes, unless the screen
 * hides it.
 */
import { ArrowLeft, ListChecks, Mail, Type } from 'lucide-react'
import { type Dispatch, type Ref, type SetStateAction, useImperativeHandle, useState } from 'react'
import type { PersonalNote } from '@/core/records/calendar'
import type { SetToast } from '@/ui/toastMessage'
import { Badge } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { classes } from '@/ui/classes'
import { IconButton } from '@/ui/IconButton'
import { MicToggle } from '@/ui/dictation/MicToggle'
import { useBusy } from '@/ui/useBusy'
import { useNewest } from '@/ui/useNewest'
import { useNoteDictation } from '@/ui/dictation/useNoteDictation'
import { useText } from '@/ui/useText'
import { AnalyzeButton } from './AnalyzeButton'
import { DictationStatus } from './DictationStatus'
import { EmailDraftPanel } from './EmailDraftPanel'
import { noteAnalysisText } from './noteAnalysis'
import type { NoteAiProps } from './notebookProps'
import { switchNoteKind, withDictatedText } from './noteEdits'
import { NoteFields } from './NoteFields'
import { NotePalette } from './NotePalette'
import { noteColor } from './noteTools'
import { useEmailDrafts } from './useEmailDrafts'

/** The editor's two ways out, for Escape and the like. Both wait for the last dictated words. */
export interface NoteEditorHandle {
  save: () => Promise<void>
  back: () => Promise<void>
}

interface Props extends NoteAiProps {
  noteData: PersonalNote
  onChange: Dispatch<SetStateAction<PersonalNote>>
  /** The save button. */
  onClose: () => unknown
  /** The back button. */
  onCancel: () => unknown
  /**
   * Changes the labels, shows a badge and keeps the focus from starting in the title, as it does
   * for a new note.
   */
  isEditing?: boolean
  hideMail?: boolean
  setAiToast: SetToast
  className?: string
  ref?: Ref<NoteEditorHandle>
}

/** Edits a note that its screen holds. What saving and going back mean is the screen's decision. */
export function NoteEditor({ ref, ...props }: Props) {
  const { noteData, onChange, isEditing = false, hideMail, isAiProcessing, setAiToast, className } = props
  const { t } = useText()
  const [isMailOpen, setIsMailOpen] = useState(false)
  const [isLeaving, leave] = useBusy()
  // Finishing a dictation can add text through `onChange`, so the props seen when an action began
  // may be out of date when it goes on. This reference is read after the wait.
  const newest = useNewest(props)
  const email = useEmailDrafts('panel', setAiToast)
  // Passes a function, not a finished note: the words arrive later than the render that made this
  // callback, and must join whatever has been typed since.
  const addSpoken = (spoken: string) => onChange((note) => withDictatedText(note, spoken))
  const voice = useNoteDictation(addSpoken, setAiToast, t('notes.toastRecordingStart'))
  // Switching to a checklist hides both button and panel but leaves `isMailOpen` alone, so the
  // panel returns if the note becomes a text again.
  const offersMail = !hideMail && !noteData.isChecklist

  // Merging into the current note lets changes in a row add up: a new colour does not undo words
  // dictated a moment earlier.
  const change = (changes: Partial<PersonalNote>) => onChange((note) => ({ ...note, ...changes }))

  // If `voice.finish()` yields false, the action is dropped and the editor stays as it is. The
  // action gets the props as an argument so that it does not reach for those of an older render.
  async function withLastWords(action: (props: Props) => unknown) {
    if (await voice.finish()) await action(newest.current)
  }

  // `leave` receives the whole chain, the end of the dictation as well as the screen's callback,
  // so one busy state covers both.
  const save = () => leave(() => withLastWords(({ onClose }) => onClose()))
  const back = () => leave(() => withLastWords(({ onCancel }) => onCancel()))
  // Does not go through `leave`: the fields stay usable during an analysis, and the button's busy
  // state comes from `isAiProcessing`.
  const analyze = () => withLastWords((now) => now.onAnalyzeAI(noteAnalysisText(now.noteData)))
  // The handle carries the same two functions as the buttons, so Escape or a press outside cannot
  // skip the dictated words.
  useImperativeHandle(ref, () => ({ save, back }))

  // Replaces the whole text of the note instead of adding to it. Clearing the drafts as well lets
  // the panel begin with its offer the next time it is opened.
  function pasteEmail(content: string) {
    change({ content })
    setIsMailOpen(false)
    email.clear()
  }

  return (
    <div data-zostaw-mikrofon className={classes('flex min-h-0 flex-col', noteColor(noteData.color).card, className)}>
      <header className="flex flex-none flex-wrap items-center gap-2 border-b border-inherit p-2">
        <Button variant="ghost" icon={ArrowLeft} className="mr-auto" onClick={() => void back()}>
          {t('notes.editorBack')}
        </Button>
        {isEditing && <Badge tone="outline">{t('notes.editorEditMode')}</Badge>}
        {offersMail && (
          <Button compact variant="ghost" icon={Mail} pressed={isMailOpen} onClick={() => setIsMailOpen(!isMailOpen)}>
            {t('notes.editorEmailBtn')}
          </Button>
        )}
      </header>

      {/* What is typed while the note is on its way would not be in it. */}
      <div inert={isLeaving} className="min-h-0 flex-1 overflow-y-auto">
        {offersMail && isMailOpen && (
          <EmailDraftPanel
            email={email}
            canGenerate={noteData.content.trim() !== ''}
            onGenerate={() => withLastWords((now) => email.generate(now.noteData.content))}
            onPaste={pasteEmail}
            setAiToast={setAiToast}
          />
        )}
        <div className="space-y-1 p-2">
          <NoteFields note={noteData} startsInTitle={!isEditing} isListening={voice.isListening} onChange={change} />
          <DictationStatus voice={voice} className="px-2.5" />
        </div>
      </div>

      <footer className="flex flex-none items-center border-t border-inherit p-2 not-touch:gap-1">
        <IconButton
          label={noteData.isChecklist ? t('app.tooltipToggleNote') : t('app.tooltipToggleChecklist')}
          icon={noteData.isChecklist ? Type : ListChecks}
          onClick={() => onChange(switchNoteKind)}
        />
        <MicToggle voice={voice} label={t('app.tooltipDictate')} listeningLabel={t('app.tooltipDictateStop')} />
        <AnalyzeButton note={noteData} busy={isAiProcessing} onClick={analyze} />
        <NotePalette value={noteData.color} onChange={(color) => change({ color })} />
        <Button variant="primary" size="lg" className="ml-auto" busy={isLeaving} onClick={save}>
          {isEditing ? t('notes.editorSaveChanges') : t('notes.editorSave')}
        </Button>
      </footer>
    </div>
  )
}
