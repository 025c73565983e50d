/*
 * Lays the notebook out for a phone: a sticky search bar, pinned notes above the others, and two
 * round buttons for dictation and a new note. The opened state decides what lies over the list:
 * nothing, a blank sheet for 'new', or the sheet of one stored note. Storing and deleting are left
 * to NoteSheet; this screen itself writes only the pin.
 */
import { ListChecks, Mic, NotebookPen, Plus } from 'lucide-react'
import { useEffect, useState } from 'react'
import { nowIso } from '@/core/time/today'
import { EmptyState } from '@/ui/EmptyState'
import { IconButton } from '@/ui/IconButton'
import { InPortions } from '@/ui/InPortions'
import { SearchInput } from '@/ui/SearchInput'
import { useText } from '@/ui/useText'
import { WorkBar } from '@/ui/WorkBar'
import type { NotebookProps, StoredNote } from './notebookProps'
import { ChecklistPreview, NoteCardFrame } from './NoteCardFrame'
import { noteDateLabel, noteExcerpt, notesInPortion, visibleNotes } from './noteList'
import { NoteSheet } from './NoteSheet'
import { checklistProgress } from './noteTools'
import { reportWrite } from './reportWrite'

interface Props extends NotebookProps {
  onVoiceNote: () => void
  /** The widget on the phone's home screen has asked for a new note. */
  autoNewNote: boolean
  /**
   * The parent has to lower autoNewNote in answer. If it stayed true, closing the sheet would open
   * another new note at once.
   */
  onAutoNewConsumed: () => void
}

/** The personal notebook in the phone app. */
export function NotesViewNative({ onVoiceNote, autoNewNote, onAutoNewConsumed, ...notebook }: Props) {
  const { notes, onUpdateNote, setAiToast } = notebook
  const { t } = useText()
  const [search, setSearch] = useState('')
  // A stored note is kept here as it was when its card was tapped; later versions in notes do not
  // replace it while the sheet is open.
  const [opened, setOpened] = useState<StoredNote | 'new' | null>(null)

  // A note that is open already stays: its text may not be stored yet.
  if (autoNewNote && !opened) setOpened('new')
  // The sheet opens during rendering, but the parent is told in an effect, because a component
  // must not change another's state while it renders. The request is consumed even when an open
  // note has kept the new one from opening, so it does not come back after that note is closed.
  useEffect(() => {
    if (autoNewNote) onAutoNewConsumed()
  }, [autoNewNote, onAutoNewConsumed])

  const shown = visibleNotes(notes, search)
  // The search narrows both groups alike, and each hit lands in exactly one of them: seven hits
  // with two pinned make groups of two and five.
  const pinned = shown.filter((note) => note.isPinned)
  const others = shown.filter((note) => !note.isPinned)

  function pin({ id, isPinned }: StoredNote) {
    // Only the two changed fields are sent, so lastEdit has to be set here. No earlier version
    // goes with them, unlike the update in NoteSheet.
    void reportWrite(onUpdateNote(id, { isPinned: !isPinned, lastEdit: nowIso() }), setAiToast)
  }

  // The second group gets a caption only when pinned notes stand above it. The empty state tells a
  // search without hits from a notebook without notes by whether anything is typed in the search
  // field.
  return (
    <div className="flex min-h-full flex-col">
      <WorkBar title={t('notes.title')} className="sticky top-0">
        <SearchInput placeholder={t('notes.search')} value={search} onChange={setSearch} />
      </WorkBar>

      <div className="space-y-4 p-3">
        <NoteGroup caption={t('notes.sectionPinned')} notes={pinned} onOpen={setOpened} onPin={pin} />
        <NoteGroup
          caption={pinned.length > 0 ? t('notes.sectionOthers') : ''}
          notes={others}
          onOpen={setOpened}
          onPin={pin}
        />
        {shown.length === 0 && (
          <EmptyState icon={NotebookPen} title={search ? t('notes.noResults') : t('notes.empty')} className="py-16" />
        )}
      </div>

      <div
        hidden={opened !== null}
        className="sticky bottom-4 z-sticky mt-auto mr-4 mb-4 flex flex-col items-center gap-3 self-end"
      >
        <IconButton
          variant="secondary"
          label={t('app.tooltipDictate')}
          icon={Mic}
          className="size-12 rounded-full shadow-pop"
          onClick={onVoiceNote}
        />
        <IconButton
          variant="primary"
          label={t('notes.createNew')}
          icon={Plus}
          className="size-14 rounded-full shadow-pop *:size-6"
          onClick={() => setOpened('new')}
        />
      </div>

      {opened && (
        <NoteSheet note={opened === 'new' ? undefined : opened} notebook={notebook} onClose={() => setOpened(null)} />
      )}
    </div>
  )
}

interface GroupProps {
  caption: string
  notes: StoredNote[]
  onOpen: (note: StoredNote) => void
  onPin: (note: StoredNote) => void
}

function NoteGroup({ caption, notes, onOpen, onPin }: GroupProps) {
  // Without this an empty group would still show its caption above an empty list.
  if (notes.length === 0) return null

  return (
    <section>
      {caption && <h2 className="caption mb-1.5 font-medium">{caption}</h2>}
      <ul className="grid grid-cols-2 gap-2">
        <InPortions items={notes} portion={notesInPortion}>
          {(note) => (
            <li key={note.id} className="grid min-w-0">
              <NoteCardFrame
                note={note}
                footer={<CardFooter note={note} />}
                onOpen={() => onOpen(note)}
                onPin={() => onPin(note)}
              >
                {note.isChecklist ? (
                  <ChecklistPreview items={note.items ?? []} moreText={(count) => `+${count}…`} />
                ) : (
                  <p className="line-clamp-4 wrap-anywhere whitespace-pre-wrap">{noteExcerpt(note.content ?? '')}</p>
                )}
              </NoteCardFrame>
            </li>
          )}
        </InPortions>
      </ul>
    </section>
  )
}

/**
 * A plain note shows its date alone. The automatic margin keeps the date at the right edge with or
 * without the progress before it.
 */
function CardFooter({ note }: { note: StoredNote }) {
  return (
    <>
      {note.isChecklist && <ListChecks size={14} />}
      {note.isChecklist && checklistProgress(note.items)}
      <span className="ml-auto">{noteDateLabel(note)}</span>
    </>
  )
}
