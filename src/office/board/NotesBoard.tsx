/*
 * Shows the board's notes as a grid of editable cards or as a kanban with one column per status,
 * both narrowed by the same filters. Notes are read from `board.staticNotes` and written back
 * through functions that map the whole list and touch one note by id. In the grid, typing goes
 * through `board.type` with `board.settle` on leaving a field, and other edits through
 * `board.act`; the kanban changes only the status, through `board.act`. Dragging, arrow keys, step
 * buttons and the status select all end in the same status change.
 */
import { ChevronLeft, ChevronRight, Columns3, LayoutGrid, Lightbulb, Plus } from 'lucide-react'
import type { ComponentProps } from 'react'
import { useState } from 'react'
import type { RequestConfirm } from '@/ui/confirmRequest'
import { nazwaLubEmail } from '@/core/people/people'
import type { DevBoardNote } from '@/core/records/devBoard'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { classes } from '@/ui/classes'
import { Count } from '@/ui/Count'
import { Dot } from '@/ui/Dot'
import { ExpandableText } from '@/ui/ExpandableText'
import { IconButton } from '@/ui/IconButton'
import { Segments } from '@/ui/Segments'
import { Select } from '@/ui/Select'
import { useText } from '@/ui/useText'
import type { BoardUser } from './boardDocument'
import { NoteCard } from './NoteCard'
import {
  type ChangeNote,
  notePriorities,
  noteStatuses,
  type NoteStatus,
  priorityEdge,
  priorityOf,
  statusOf,
} from './noteVocabulary'
import type { Board } from './useBoard'
import { useGrips } from './useGrips'
import { steppedTo } from './taskActions'

interface Props {
  board: Board
  user: BoardUser
  requestConfirm: RequestConfirm
}

/**
 * Filter value that lets each note through. It is also the value of the first option in the filter
 * selects, so the two must stay the same.
 */
const all = 'all'
/**
 * Serves as both the starting state and what the clear button restores.
 */
const noFilters = { status: all, priority: all, assignee: all }
/**
 * The order of this list is what stepping back and forward follows, and the columns are drawn from
 * the same source, so a step leads to a neighbouring column.
 */
const statuses = noteStatuses.map(({ status }) => status)
/**
 * Other keys have no entry, which is why the type allows undefined and the reader falls back to 0.
 */
const arrowSteps: Record<string, number | undefined> = { ArrowLeft: -1, ArrowRight: 1 }

/** Ideas, decisions and lists, which everybody on the board may change. */
export function NotesBoard({ board, user, requestConfirm }: Props) {
  const { t } = useText()
  const [view, setView] = useState<'grid' | 'kanban'>('grid')
  const [filters, setFilters] = useState(noFilters)
  const notes = board.staticNotes
  // Names are trimmed, blanks dropped and repeats folded: "A ", "A" and "" give just "A". Upper
  // and lower case still count as different names.
  const assignees = [...new Set(notes.map(({ assignee }) => assignee.trim()).filter(Boolean))]
  const passes = (filter: string, value: string) => filter === all || filter === value
  // A note must pass all three filters. The assignee is trimmed here as it was for the options;
  // otherwise "A " would not match the option "A". Status and priority go through `statusOf` and
  // `priorityOf`, the same readings the cards show.
  const shown = notes.filter(
    (note) =>
      passes(filters.status, statusOf(note)) &&
      passes(filters.priority, priorityOf(note)) &&
      passes(filters.assignee, note.assignee.trim()),
  )
  // Decides only whether the clear button is shown; the filtering itself does not depend on it.
  const isFiltered = Object.values(filters).some((filter) => filter !== all)

  // Builds the `ChangeNote` of one note from its id and a writer, so the same code serves
  // `board.act` and `board.type`. The change function gets the note from the lists the writer
  // passes in, and its result is spread over that note: `{ status: 'idea' }` replaces the status
  // and keeps the rest. An id that is not in the list changes nothing.
  const changeIn =
    (id: string, write: Board['act']): ChangeNote =>
    (changes) =>
      write(({ staticNotes }) => ({
        staticNotes: staticNotes.map((note) => (note.id === id ? { ...note, ...changes(note) } : note)),
      }))

  function add() {
    // Read once, so that the id and `createdAt` hold the same moment.
    const now = Date.now()
    const note: DevBoardNote = {
      id: String(now),
      type: 'text',
      title: t('devboard.newNoteTitle'),
      content: '',
      items: [],
      status: 'idea',
      priority: 'medium',
      assignee: '',
      tags: [],
      createdAt: now,
      createdBy: nazwaLubEmail(user),
    }
    // Appends to the list the writer passes in, not to the `notes` of this render, so notes added
    // in between are kept.
    board.act(({ staticNotes }) => ({ staticNotes: [...staticNotes, note] }))
  }

  // The removal is handed to `requestConfirm` as a callback. It filters the list as it is when the
  // callback runs, so changes made while the question is open survive.
  function remove(id: string) {
    requestConfirm(
      t('devboard.confirmDeleteNote'),
      () => board.act(({ staticNotes }) => ({ staticNotes: staticNotes.filter((note) => note.id !== id) })),
      'danger',
    )
  }

  return (
    <Card
      icon={Lightbulb}
      title={t('devboard.thoughtsBoardTitle')}
      text={t('devboard.thoughtsBoardSubtitle')}
      actions={
        <Button icon={Plus} onClick={add}>
          {t('devboard.addSection')}
        </Button>
      }
    >
      <div className="mb-3 flex flex-wrap items-center gap-2">
        <Segments
          label={t('devboard.thoughtsBoardTitle')}
          options={[
            { value: 'grid', label: t('devboard.viewList'), icon: LayoutGrid },
            { value: 'kanban', label: t('devboard.viewKanban'), icon: Columns3 },
          ]}
          value={view}
          onChange={setView}
        />
        <Select
          size="md"
          className="w-52 narrow:w-auto narrow:flex-auto"
          label={t('devboard.filterAllStatuses')}
          options={[
            { value: all, label: t('devboard.filterAllStatuses') },
            ...noteStatuses.map(({ status, labelKey }) => ({ value: String(status), label: t(labelKey) })),
          ]}
          value={filters.status}
          onChange={(status) => setFilters({ ...filters, status })}
        />
        <Select
          size="md"
          className="w-52 narrow:w-auto narrow:flex-auto"
          label={t('devboard.filterAllPriorities')}
          options={[
            { value: all, label: t('devboard.filterAllPriorities') },
            ...notePriorities.map(({ priority, labelKey }) => ({ value: String(priority), label: t(labelKey) })),
          ]}
          value={filters.priority}
          onChange={(priority) => setFilters({ ...filters, priority })}
        />
        {assignees.length > 0 && (
          <Select
            size="md"
            className="w-52 narrow:w-auto narrow:flex-auto"
            label={t('devboard.filterAllAssignees')}
            options={[
              { value: all, label: t('devboard.filterAllAssignees') },
              ...assignees.map((name) => ({ value: name, label: name })),
            ]}
            value={filters.assignee}
            onChange={(assignee) => setFilters({ ...filters, assignee })}
          />
        )}
        {isFiltered && (
          <Button variant="ghost" onClick={() => setFilters(noFilters)}>
            {t('devboard.clearFilters')}
          </Button>
        )}
        <span className="caption num ml-auto">
          {shown.length} / {notes.length}
        </span>
      </div>
      {view === 'kanban' ? (
        <NotesKanban notes={shown} changeOf={(id) => changeIn(id, board.act)} />
      ) : (
        <div className="grid grid-cols-2 gap-3 narrow:grid-cols-1 wide:grid-cols-3">
          {shown.map((note) => (
            <NoteCard
              key={note.id}
              note={note}
              onAct={changeIn(note.id, board.act)}
              onType={changeIn(note.id, board.type)}
              onLeave={board.settle}
              onDelete={() => remove(note.id)}
            />
          ))}
        </div>
      )}
    </Card>
  )
}

interface KanbanProps {
  /**
   * Already filtered by the parent, so the column counts cover the shown notes and not the whole
   * board.
   */
  notes: readonly DevBoardNote[]
  /**
   * Gives the writer for one note. A move needs the id first and the new status second.
   */
  changeOf: (id: string) => ChangeNote
}

/**
 * Each column carries its status in `data-drop`, and that string comes back as the place in `over`
 * and `onDrop`. This is what makes the casts to `NoteStatus` hold.
 */
function NotesKanban({ notes, changeOf }: KanbanProps) {
  const { t } = useText()
  // The single way to change a status here, shared by dropping a card, the step buttons and the
  // select.
  const move = ({ id }: DevBoardNote, status: NoteStatus) => changeOf(id)(() => ({ status }))
  const { over, gripOf } = useGrips<DevBoardNote>({
    placeOf: statusOf,
    // Looks up the arrow's direction and steps through `statuses` from the card's present place,
    // so ArrowRight in the first column aims at the second.
    placeBeside: (status, arrow) => steppedTo(statuses, status as NoteStatus, arrowSteps[arrow] ?? 0),
    onDrop: (note, status) => move(note, status as NoteStatus),
  })

  return (
    <div className="grid grid-cols-2 gap-2 narrow:grid-cols-1 wide:grid-cols-5">
      {noteStatuses.map(({ status, labelKey, tone }) => {
        // Uses `statusOf`, as `placeOf` does, so a card lies in the column that its grip reports
        // as its place.
        const cards = notes.filter((note) => statusOf(note) === status)
        return (
          <div
            key={status}
            data-drop={status}
            className={classes(
              'flex min-h-24 min-w-0 flex-col gap-2 rounded-md bg-fill p-2',
              over === status && 'bg-accent-soft',
            )}
          >
            <h4 className="caption flex items-center gap-1.5">
              <Dot tone={tone} />
              {t(labelKey)}
              <Count value={cards.length} />
            </h4>
            {cards.length === 0 && <p className="caption py-3 text-center">{t('common.noData')}</p>}
            {cards.map((note) => (
              <KanbanNote key={note.id} note={note} grip={gripOf(note)} onMove={(next) => move(note, next)} />
            ))}
          </div>
        )
      })}
    </div>
  )
}

interface KanbanNoteProps {
  note: DevBoardNote
  /**
   * Spread first on the article, so the label and style set after it win. Its class name is joined
   * to the card's own, because the later `className` would otherwise replace it.
   */
  grip: ComponentProps<'article'>
  onMove: (status: NoteStatus) => void
}

/**
 * A compact card without text editing: a list is shown as its points joined by commas, such as "a,
 * b", and a text note as its content.
 */
function KanbanNote({ note, grip, onMove }: KanbanNoteProps) {
  const { t } = useText()
  const status = statusOf(note)
  // The neighbouring statuses. Where there is none, the value is falsy and its button is left out.
  const [before, after] = [steppedTo(statuses, status, -1), steppedTo(statuses, status, 1)]
  return (
    <article
      {...grip}
      aria-label={note.title}
      style={priorityEdge(note)}
      className={classes('panel flex cursor-grab flex-col gap-1 p-2.5 pl-3.5 touch:select-none', grip.className)}
    >
      <h5 className="truncate font-medium">{note.title}</h5>
      <ExpandableText
        className="text-sm text-soft"
        text={note.type === 'list' ? note.items.map(({ text }) => text).join(', ') : note.content}
        lines={6}
        moreLabel={t('devboard.expand')}
        lessLabel={t('devboard.collapse')}
      />
      <div className="flex items-center gap-1">
        <span className="caption min-w-0 flex-1 truncate">{note.assignee || '—'}</span>
        {before && (
          <IconButton size="sm" label={t('devboard.back')} icon={ChevronLeft} onClick={() => onMove(before)} />
        )}
        {after && (
          <IconButton size="sm" label={t('devboard.forward')} icon={ChevronRight} onClick={() => onMove(after)} />
        )}
      </div>
      <Select
        size="sm"
        label={t('devboard.status')}
        options={noteStatuses.map((one) => ({ value: one.status, label: t(one.labelKey) }))}
        value={status}
        onChange={onMove}
      />
    </article>
  )
}
