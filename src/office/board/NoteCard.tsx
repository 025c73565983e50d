/*
 * Renders one editable note, either as free text or as a list of points that can be ticked,
 * renamed, removed and added. It keeps no copy of the note: an edit leaves as a function from a
 * note to the fields it replaces, so the caller can apply it to the newest note instead of the one
 * drawn here. Title, person and text go through `onType` and call `onLeave` on blur, while type,
 * status, priority and points go through `onAct`. Local state holds just the unsaved wording of
 * points and which point is open.
 */
import { AlignLeft, Check, ListChecks, Pencil, Plus, Trash2 } from 'lucide-react'
import { useState } from 'react'
import { appendDictation } from '@/core/ai/dictatedText'
import type { DevBoardNote, DevBoardNoteItem } from '@/core/records/devBoard'
import { Checkbox } from '@/ui/Checkbox'
import { classes } from '@/ui/classes'
import { DictationField } from '@/ui/dictation/DictationField'
import { IconButton } from '@/ui/IconButton'
import { Select } from '@/ui/Select'
import { Textarea } from '@/ui/Textarea'
import { TextInput } from '@/ui/TextInput'
import { useDraft } from '@/ui/useDraft'
import { useText } from '@/ui/useText'
import { useKeptCaret } from './useKeptCaret'
import { type ChangeNote, notePriorities, noteStatuses, priorityEdge, priorityOf, statusOf } from './noteVocabulary'

interface Props {
  note: DevBoardNote
  /** Saved at once. */
  onAct: ChangeNote
  /** Saved after a pause. */
  onType: ChangeNote
  /**
   * Called on blur of the title, person and text fields, which are the ones that use `onType`.
   */
  onLeave: () => void
  onDelete: () => void
}

export function NoteCard({ note, onAct, onType, onLeave, onDelete }: Props) {
  const { t } = useText()
  // Switching the type patches `type` alone. `content` and `items` both stay in the note, so
  // switching back shows what was there before.
  const isList = note.type === 'list'
  // Called for lists too, although only the text area uses the result, because React hooks must
  // run in the same order on each render.
  const caret = useKeptCaret(note.content)

  return (
    <article
      aria-label={note.title}
      style={priorityEdge(note)}
      className="flex min-w-0 flex-col gap-2 rounded-lg border p-3 pl-4"
    >
      <div className="flex items-center gap-1">
        <TextInput
          size="md"
          aria-label={t('devboard.noteTitle')}
          value={note.title}
          onChange={(title) => onType(() => ({ title }))}
          onBlur={onLeave}
        />
        <IconButton
          size="sm"
          label={t(isList ? 'devboard.asText' : 'devboard.asList')}
          icon={isList ? AlignLeft : ListChecks}
          onClick={() => onAct(({ type }) => ({ type: type === 'list' ? 'text' : 'list' }))}
        />
        <IconButton size="sm" label={t('common.delete')} icon={Trash2} onClick={onDelete} />
      </div>
      <div className="grid grid-cols-2 gap-2">
        <Select
          size="sm"
          label={t('devboard.status')}
          options={noteStatuses.map(({ status, labelKey }) => ({ value: status, label: t(labelKey) }))}
          value={statusOf(note)}
          onChange={(status) => onAct(() => ({ status }))}
        />
        <Select
          size="sm"
          label={t('devboard.priority')}
          options={notePriorities.map(({ priority, labelKey }) => ({ value: priority, label: t(labelKey) }))}
          value={priorityOf(note)}
          onChange={(priority) => onAct(() => ({ priority }))}
        />
      </div>
      <TextInput
        size="md"
        aria-label={t('devboard.personPlaceholder')}
        placeholder={t('devboard.personPlaceholder')}
        value={note.assignee}
        onChange={(assignee) => onType(() => ({ assignee }))}
        onBlur={onLeave}
      />
      {isList ? (
        <Points items={note.items} onAct={onAct} />
      ) : (
        <DictationField onTekst={(spoken) => onType(({ content }) => ({ content: appendDictation(content, spoken) }))}>
          <Textarea
            {...caret}
            autoGrow
            aria-label={t('devboard.noteText')}
            value={note.content}
            onChange={(content) => onType(() => ({ content }))}
            onBlur={onLeave}
          />
        </DictationField>
      )}
    </article>
  )
}

/**
 * Works on `note.items` inside the change function, not on the `items` prop, so a point that
 * arrived after this render is not lost by an edit here.
 */
function Points({ items, onAct }: { items: readonly DevBoardNoteItem[]; onAct: ChangeNote }) {
  const { t } = useText()
  const [added, setAdded] = useDraft(null, '', '')
  // Id of the one point that is open for editing; the empty string means none. Opening another
  // point closes the current editor without calling its `onSave`.
  const [editedId, setEditedId] = useState('')
  // Patches a single point and leaves the others as they are. If the id is no longer in the note,
  // the points come out unchanged.
  const change = (id: string, changes: Partial<DevBoardNoteItem>) =>
    onAct((note) => ({ items: note.items.map((item) => (item.id === id ? { ...item, ...changes } : item)) }))

  // Runs from both Enter and the plus button, so the check for blank text has to be here and not
  // in either control.
  function add() {
    const text = added.trim()
    if (!text) return
    // The id is the clock in milliseconds as a string. It serves as the React key and as the
    // handle for later changes, so it must stay with the point.
    onAct((note) => ({ items: [...note.items, { id: String(Date.now()), text, done: false }] }))
    setAdded('')
  }

  return (
    <>
      <ul className="flex flex-col">
        {items.map(({ id, text, done }) => (
          <li key={id} className="flex items-center gap-1">
            {editedId === id ? (
              <PointEditor
                text={text}
                onSave={(next) => {
                  // The text is stored as typed, even when empty; such a point then shows a dash
                  // as its label so that it can still be ticked and edited.
                  change(id, { text: next })
                  setEditedId('')
                }}
              />
            ) : (
              <>
                <div className={classes('min-w-0 flex-1 wrap-anywhere', done && 'text-muted line-through')}>
                  <Checkbox label={text || '—'} checked={done} onChange={(next) => change(id, { done: next })} />
                </div>
                <IconButton idle size="sm" label={t('devboard.edit')} icon={Pencil} onClick={() => setEditedId(id)} />
                <IconButton
                  idle
                  size="sm"
                  label={t('common.delete')}
                  icon={Trash2}
                  onClick={() => onAct((note) => ({ items: note.items.filter((item) => item.id !== id) }))}
                />
              </>
            )}
          </li>
        ))}
      </ul>
      <div className="flex items-center gap-1">
        <TextInput
          size="md"
          aria-label={t('devboard.addItemPlaceholder')}
          placeholder={t('devboard.addItemPlaceholder')}
          value={added}
          onChange={setAdded}
          onEnter={add}
        />
        <IconButton size="sm" label={t('common.add')} icon={Plus} onClick={add} />
      </div>
    </>
  )
}

/**
 * Holds the new wording until Enter or the check button hands it over. The parent closes the
 * editor by clearing `editedId`.
 */
function PointEditor({ text, onSave }: { text: string; onSave: (text: string) => void }) {
  const { t } = useText()
  const [edited, setEdited] = useDraft(null, '', text)
  const save = () => onSave(edited)
  return (
    <>
      <TextInput
        autoFocus
        size="md"
        aria-label={t('devboard.point')}
        value={edited}
        onChange={setEdited}
        onEnter={save}
      />
      <IconButton size="sm" label={t('common.save')} icon={Check} onClick={save} />
    </>
  )
}
