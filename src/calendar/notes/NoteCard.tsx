/*
 * Draws a stored note as a card and chooses by `isChecklist` between a preview of its items and
 * the beginning of its text. The footer follows the same choice, with progress for a checklist and
 * a fixed label for a text. `NoteCardFrame` calls back without arguments, so this component adds
 * the note: its id for opening, the whole of it for pinning.
 */
import { Copy, ListChecks, StickyNote } from 'lucide-react'
import { classes } from '@/ui/classes'
import { IconButton } from '@/ui/IconButton'
import { useText } from '@/ui/useText'
import type { StoredNote } from './notebookProps'
import { ChecklistPreview, NoteCardFrame } from './NoteCardFrame'
import { checklistProgress, sortChecklistItems } from './noteTools'

/**
 * Counted in characters, while the clamp counts lines: a text of 201 characters fades out at the
 * bottom and one of 200 does not, however many lines either takes.
 */
const longestUnfadedText = 200

interface Props {
  note: StoredNote
  onOpen: (noteId: string) => void
  onPin: (note: StoredNote) => void
  onDuplicate: (note: StoredNote) => void
}

export function NoteCard({ note, onOpen, onPin, onDuplicate }: Props) {
  const { t } = useText()
  const { isChecklist, items, content } = note

  // The progress is reckoned from all the items, not just from those the preview has room for.
  const footer = (
    <>
      {isChecklist ? <ListChecks size={14} /> : <StickyNote size={14} />}
      {isChecklist ? checklistProgress(items) : t('notes.noteChip')}
      <IconButton
        idle
        size="sm"
        label={t('app.tooltipDuplicate')}
        icon={Copy}
        className="-mr-2 ml-auto touch:-my-1.5 narrow:-mr-3"
        onClick={() => onDuplicate(note)}
      />
    </>
  )

  return (
    <NoteCardFrame
      note={note}
      placeholder={t('notes.noteChip')}
      footer={footer}
      onOpen={() => onOpen(note.id)}
      onPin={() => onPin(note)}
    >
      {isChecklist ? (
        <ChecklistPreview
          items={sortChecklistItems(items)}
          moreText={(count) => `+ ${count} ${t('notes.moreItems')}`}
        />
      ) : (
        <p
          className={classes(
            'line-clamp-6 wrap-anywhere whitespace-pre-wrap',
            content?.length > longestUnfadedText && 'mask-b-from-70%',
          )}
        >
          {content}
        </p>
      )}
    </NoteCardFrame>
  )
}
