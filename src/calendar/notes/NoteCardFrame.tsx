/*
 * Draws the frame of a note card and, as a separate component, the short checklist that a card can
 * put inside it. The frame is pressable as a whole and holds the pin as a button of its own, while
 * content and footer come from the caller. Neither component keeps state: colour and pin are read
 * from the note at each render. The preview takes items in the order given, so sorting them is up
 * to the caller.
 */
import { Pin, Square, SquareCheck } from 'lucide-react'
import type { ReactNode } from 'react'
import type { ChecklistItem, PersonalNote } from '@/core/records/calendar'
import { classes } from '@/ui/classes'
import { IconButton } from '@/ui/IconButton'
import { pressableRow } from '@/ui/pressableRow'
import { useText } from '@/ui/useText'
import { noteColor } from './noteTools'

/**
 * Applies to the preview alone; the frame sets no limit on its content.
 */
const itemsOnCard = 4

interface Props {
  note: PersonalNote
  /** Stands where a note has no title. */
  placeholder?: string
  footer: ReactNode
  onOpen: () => void
  onPin: () => void
  /**
   * Under a heading the content starts below the floating pin; with neither title nor placeholder
   * it flows around it.
   */
  children: ReactNode
}

/** What the cards of the browser and of the phone app share: colour, title, pin and footer. */
export function NoteCardFrame({ note, placeholder, footer, onOpen, onPin, children }: Props) {
  const { t } = useText()
  // A title of nothing but spaces becomes empty and counts as missing. The accessible name then
  // falls back to the text for untitled notes, and the heading to the placeholder, or it is left
  // out if there is none.
  const title = note.title?.trim()

  return (
    <article
      {...pressableRow(onOpen)}
      aria-label={title || t('notes.untitled')}
      className={classes(
        'flex min-w-0 cursor-pointer flex-col rounded-lg border px-3.5 pt-3 pb-1.5 transition-colors hover:border-line-field narrow:px-3',
        noteColor(note.color).card,
      )}
    >
      <div className="flex-1">
        <IconButton
          size="sm"
          idle={!note.isPinned}
          label={note.isPinned ? t('sek.NotesView.odepnij') : t('sek.NotesView.przypnij')}
          icon={Pin}
          className={classes(
            'float-right -mt-1 -mr-2 narrow:-mt-3 narrow:-mr-3',
            note.isPinned ? 'text-accent-text *:fill-current' : '*:rotate-45',
          )}
          onClick={onPin}
        />
        {(title || placeholder) && (
          <h3 className={classes('mb-1.5 line-clamp-2 wrap-anywhere', title ? 'font-semibold' : 'text-muted italic')}>
            {title || placeholder}
          </h3>
        )}
        <div className={classes('text-sm text-soft', (title || placeholder) && 'clear-right')}>{children}</div>
      </div>
      <footer className="caption num mt-1.5 flex min-h-7 items-center gap-1.5">{footer}</footer>
    </article>
  )
}

interface PreviewProps {
  items: readonly ChecklistItem[]
  /** The line that tells of the items left out. */
  moreText: (count: number) => string
}

/**
 * Of 7 items it shows 4 and asks `moreText(3)` for the last line; with exactly 4 that line is
 * absent. An item without an id takes its position as key.
 */
export function ChecklistPreview({ items, moreText }: PreviewProps) {
  return (
    <ul className="space-y-1">
      {items.slice(0, itemsOnCard).map(({ id, text, completed }, index) => (
        <li key={id ?? index} className={classes('flex items-center gap-1.5', completed && 'text-muted line-through')}>
          {completed ? <SquareCheck size={14} /> : <Square size={14} className="text-muted" />}
          <span className="truncate">{text}</span>
        </li>
      ))}
      {items.length > itemsOnCard && <li className="caption">{moreText(items.length - itemsOnCard)}</li>}
    </ul>
  )
}
