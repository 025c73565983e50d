/*
 * Shows one note for reading, in a window of the note's own colour. It keeps no state: the note
 * and the actions come from the parent, so a ticked item looks ticked only once the parent passes
 * in the changed note. The body is either the checklist with its progress or the plain text, with
 * a muted line in place of missing text.
 */
import { Copy, Pencil, Pin, Trash2, X } from 'lucide-react'
import type { ChecklistItem } from '@/core/records/calendar'
import { withColon } from '@/core/texts/text'
import { Button } from '@/ui/Button'
import { Checkbox } from '@/ui/Checkbox'
import { classes } from '@/ui/classes'
import { IconButton } from '@/ui/IconButton'
import { useText } from '@/ui/useText'
import { AnalyzeButton } from './AnalyzeButton'
import { noteAnalysisText } from './noteAnalysis'
import type { NoteAiProps, StoredNote } from './notebookProps'
import { checklistProgress, noteColor, sortChecklistItems } from './noteTools'
import { NoteWindow } from './NoteWindow'

interface Props extends NoteAiProps {
  note: StoredNote
  /**
   * Gets the item as it stands, before the change. The new state of the checkbox is not passed, so
   * the parent has to work it out from the item or its id.
   */
  onToggleItem: (item: ChecklistItem) => void
  onDuplicate: () => void
  onDelete: () => void
  onEdit: () => void
  onClose: () => void
}

export function NoteViewer({
  note,
  onToggleItem,
  onDuplicate,
  onDelete,
  onEdit,
  onClose,
  onAnalyzeAI,
  isAiProcessing,
}: Props) {
  const { t } = useText()
  // An empty title falls back to one text for both the heading and the accessible name of the
  // window.
  const title = note.title || t('notes.untitled')

  // Escape and the close button share onClose. The delete button neither asks nor closes anything
  // here: asking is left to onDelete, and the parent stops rendering the viewer when the note is
  // gone.
  return (
    <NoteWindow label={title} onEscape={onClose}>
      <div className={classes('flex min-h-0 flex-col', noteColor(note.color).card)}>
        <header className="flex min-h-15 flex-none items-center gap-2 border-b border-inherit py-2 pr-2 pl-5 narrow:pl-4">
          {note.isPinned && (
            <Pin role="img" aria-label={t('notes.sectionPinned')} className="fill-current text-accent-text" />
          )}
          <h2 className="min-w-0 flex-1 text-md font-semibold wrap-anywhere">{title}</h2>
          <IconButton label={t('kit.close')} icon={X} onClick={onClose} />
        </header>

        <div className="min-h-32 overflow-y-auto px-5 py-4 narrow:px-4">
          {note.isChecklist ? (
            <Checklist items={note.items} onToggle={onToggleItem} />
          ) : (
            <p className={classes('wrap-anywhere whitespace-pre-wrap', !note.content && 'text-muted italic')}>
              {note.content || t('notes.noContent')}
            </p>
          )}
        </div>

        <footer className="flex flex-none items-center border-t border-inherit p-2 not-touch:gap-1 md:pl-3">
          <IconButton
            variant="danger-quiet"
            label={t('app.tooltipDelete')}
            icon={Trash2}
            className="mr-auto"
            onClick={onDelete}
          />
          <AnalyzeButton note={note} busy={isAiProcessing} onClick={() => onAnalyzeAI(noteAnalysisText(note))} />
          <IconButton label={t('app.tooltipDuplicate')} icon={Copy} onClick={onDuplicate} />
          <Button variant="primary" size="lg" icon={Pencil} className="ml-2" onClick={onEdit}>
            {t('notes.viewerEdit')}
          </Button>
        </footer>
      </div>
    </NoteWindow>
  )
}

function Checklist({ items, onToggle }: { items: ChecklistItem[]; onToggle: (item: ChecklistItem) => void }) {
  const { t } = useText('notes')

  // An item without an id is keyed by its place in the unsorted list, so its row keeps its key
  // when sorting moves it. This needs sortChecklistItems to hand back the same item objects, and
  // so does NotesView, which looks such an item up by identity.
  return (
    <>
      <p className="caption mb-1.5 flex justify-between">
        <span>{t('viewerChecklist')}</span>
        <span className="num">{`${withColon(t('viewerDone'))} ${checklistProgress(items)}`}</span>
      </p>
      {sortChecklistItems(items).map((item) => (
        <div key={item.id ?? items.indexOf(item)}>
          <Checkbox
            label={
              <span className={classes('wrap-anywhere', item.completed && 'text-muted line-through')}>{item.text}</span>
            }
            className="w-full py-1.5"
            checked={item.completed}
            onChange={() => onToggle(item)}
          />
        </div>
      ))}
    </>
  )
}
