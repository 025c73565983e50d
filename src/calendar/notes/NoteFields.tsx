/*
 * Draws the title of a note and under it either a text area that grows or the rows of a checklist.
 * Nothing is stored here: each edit goes up as the part of the note that changed, and for a
 * checklist that part is a new array of items, never the old one altered. The keyboard is enough
 * for a list: Enter in a filled row adds another, and Backspace in an empty one removes it and
 * steps back. Focus moves by looking up the fields on the page by position.
 */
import { Plus, X } from 'lucide-react'
import { type KeyboardEvent, useRef } from 'react'
import type { ChecklistItem, PersonalNote } from '@/core/records/calendar'
import { Button } from '@/ui/Button'
import { Checkbox } from '@/ui/Checkbox'
import { classes } from '@/ui/classes'
import { IconButton } from '@/ui/IconButton'
import { Textarea } from '@/ui/Textarea'
import { TextInput } from '@/ui/TextInput'
import { useText } from '@/ui/useText'
import { newItem } from './noteEdits'

interface Props {
  note: PersonalNote
  /**
   * Gives the title the focus when the field appears.
   */
  startsInTitle: boolean
  isListening: boolean
  /**
   * Takes just the changed fields; the receiver has to merge them into the note.
   */
  onChange: (changes: Partial<PersonalNote>) => void
}

/** The fields lie on the note like writing on paper: a frame shows only under the pointer and around the focus. */
const onPaper = 'border-transparent bg-transparent hover:border-line-strong'

/** The title, and under it the text or the checklist. */
export function NoteFields({
  note: { title, content, isChecklist, items },
  startsInTitle,
  isListening,
  onChange,
}: Props) {
  const { t } = useText('notes')
  const body = useRef<HTMLDivElement>(null)

  // The position on the page is the index of the row, as long as each row has one matching field.
  // Checkboxes are left out by their `type` attribute, so the text inputs must go without one. An
  // index with no field, such as -1 from the first row, does nothing.
  const focusLine = (index: number) =>
    body.current?.querySelectorAll<HTMLElement>('input:not([type]), textarea')[index]?.focus()
  // Appends at the end, whichever row asked for it. The new row is then last and empty, which is
  // what makes it take the focus.
  const addItem = () => onChange({ items: [...items, newItem()] })

  return (
    <>
      <TextInput
        autoFocus={startsInTitle}
        aria-label={t('editorTitlePlaceholder')}
        placeholder={t('editorTitlePlaceholder')}
        className={classes(onPaper, 'text-md font-semibold')}
        value={title}
        onChange={(text) => onChange({ title: text })}
        onEnter={() => (isChecklist && items.length === 0 ? addItem() : focusLine(0))}
      />
      <div ref={body}>
        {isChecklist ? (
          <>
            {items.map((item, index) => (
              <ItemRow
                key={item.id}
                item={item}
                isLast={index === items.length - 1}
                onChange={(changes) => onChange({ items: items.with(index, { ...item, ...changes }) })}
                onRemove={() => onChange({ items: items.toSpliced(index, 1) })}
                onNext={addItem}
                onPrevious={() => focusLine(index - 1)}
              />
            ))}
            <Button variant="ghost" icon={Plus} className="gap-3.5 px-2.5 text-muted" onClick={addItem}>
              {t('editorAddItem')}
            </Button>
          </>
        ) : (
          <Textarea
            autoGrow
            longest={Infinity}
            aria-label={t('editorContentPlaceholder')}
            placeholder={isListening ? t('editorContentPlaceholderListening') : t('editorContentPlaceholder')}
            className={classes('min-h-35', isListening ? 'border-danger bg-transparent outline-danger' : onPaper)}
            value={content}
            onChange={(text) => onChange({ content: text })}
          />
        )}
      </div>
    </>
  )
}

interface RowProps {
  item: ChecklistItem
  /**
   * Together with an empty text it sets `autoFocus`; without it, each empty row would ask for the
   * focus.
   */
  isLast: boolean
  /**
   * Takes a part of the item, which the list merges into a copy: ticking the box sends `completed`
   * and leaves the text alone.
   */
  onChange: (changes: Partial<ChecklistItem>) => void
  onRemove: () => void
  onNext: () => void
  onPrevious: () => void
}

/**
 * An item without a text is treated as an empty one, so trimming it on Enter and testing it on
 * Backspace both work.
 */
function ItemRow({ item: { text = '', completed }, isLast, onChange, onRemove, onNext, onPrevious }: RowProps) {
  const { t } = useText()

  function removeOnBackspace(event: KeyboardEvent) {
    // As long as the row has text, Backspace deletes characters as usual.
    if (event.key !== 'Backspace' || text) return
    // Otherwise the key would still take effect after the focus has moved, and delete the last
    // character of the row above.
    event.preventDefault()
    // The focus moves first, while this row is still on the page and the positions are right: from
    // index 2 it goes to index 1. In the first row it finds no field, and the row is removed all
    // the same.
    onPrevious()
    onRemove()
  }

  return (
    <div className="flex items-center not-touch:gap-1 md:pl-2.5">
      <Checkbox
        aria-label={text || t('notes.viewerDone')}
        checked={completed}
        onChange={(checked) => onChange({ completed: checked })}
      />
      <TextInput
        autoFocus={isLast && !text}
        aria-label={t('notes.editorItemPlaceholder')}
        placeholder={t('notes.editorItemPlaceholder')}
        className={classes(onPaper, 'flex-1', completed && 'text-muted *:line-through')}
        value={text}
        onChange={(typed) => onChange({ text: typed })}
        onEnter={() => text.trim() && onNext()}
        onKeyDown={removeOnBackspace}
      />
      <IconButton idle size="sm" label={t('app.tooltipDelete')} icon={X} onClick={onRemove} />
    </div>
  )
}
