/*
 * Puts the notebook on one page: a composer, filter chips beside a search field, the matching
 * cards, and the windows that open over them. The notes come from the props; pinning, ticking,
 * duplicating and deleting call the write callbacks and pass the outcome through report to the
 * toast. viewedId and edited hold the note being read and the one being edited, and edit moves a
 * note from the first to the second.
 */
import { LayoutDashboard, Mail, StickyNote } from 'lucide-react'
import { useState } from 'react'
import type { ChecklistItem } from '@/core/records/calendar'
import { Badge } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { ChipGroup } from '@/ui/ChipGroup'
import { EmptyState } from '@/ui/EmptyState'
import { InPortions } from '@/ui/InPortions'
import { Page } from '@/ui/Page'
import { SearchInput } from '@/ui/SearchInput'
import { useText } from '@/ui/useText'
import type { NotebookProps, StoredNote } from './notebookProps'
import { NoteCard } from './NoteCard'
import { NoteComposer } from './NoteComposer'
import { duplicateOf, editableNote } from './noteEdits'
import { NoteEditWindow } from './NoteEditWindow'
import { noteFilterRules, notesInPortion, visibleNotes } from './noteList'
import { type NoteFilterId, noteFilters } from './noteTools'
import { NoteViewer } from './NoteViewer'
import { QuickEmailDraftModal } from './QuickEmailDraftModal'
import { reportWrite } from './reportWrite'

interface Props extends NotebookProps {
  userEmail: string
  /**
   * Needs an item id. Items without one are changed through onUpdateNote instead.
   */
  toggleListItem: (noteId: string, itemId: ChecklistItem['id']) => Promise<boolean>
  onOpenTeamBoard?: () => void
}

/** The personal notebook in a browser. */
export function NotesView(props: Props) {
  const { notes, onSaveNote, onUpdateNote, onDeleteNote, toggleListItem, setAiToast, requestConfirm } = props
  const { t } = useText()
  const [search, setSearch] = useState('')
  const [filter, setFilter] = useState<NoteFilterId>('all')
  const [viewedId, setViewedId] = useState<string | null>(null)
  // The note object itself, unlike viewedId: it stays the version that was being read when editing
  // began, and is not looked up in notes again.
  const [edited, setEdited] = useState<StoredNote | null>(null)
  const [isMailOpen, setIsMailOpen] = useState(false)

  const shown = visibleNotes(notes, search, filter)
  // Looked up on each render, so the viewer shows a ticked item as soon as notes has it and
  // disappears when the note is deleted. The search runs over all notes, not over shown, so a note
  // that no longer fits the filter stays open.
  const viewed = notes.find(({ id }) => id === viewedId)
  // The counts cover the whole notebook and ignore the search: a chip can say 5 while only two
  // cards are on the page.
  const filters = noteFilters.map(({ id, labelKey, icon }) => ({
    value: id,
    label: t(labelKey),
    icon,
    count: notes.filter(noteFilterRules[id]).length,
  }))

  const report = (write: Promise<boolean>, doneText?: string) => void reportWrite(write, setAiToast, doneText)
  const duplicate = (note: StoredNote) => report(onSaveNote(duplicateOf(note)))
  function pin(stored: StoredNote) {
    const note = editableNote(stored)
    // Both arguments come from the same editable form, so the new version differs from the earlier
    // one in isPinned alone.
    report(onUpdateNote(stored.id, { ...note, isPinned: !note.isPinned }, note))
  }

  function toggleItem(stored: StoredNote, item: ChecklistItem) {
    if (item.id !== undefined) return report(toggleListItem(stored.id, item.id))
    // Items stored without an id can be told apart only by their place.
    const note = editableNote(stored)
    // The item must be the very object from stored.items, since equal text would not tell two
    // items apart. A copy would give -1, which with() counts from the end, so the last item would
    // be overwritten.
    const place = stored.items.indexOf(item)
    // The place found in stored.items is used in note.items, so editableNote has to keep the
    // order. Ticking the second of three items gives place 1 and replaces only that entry; with()
    // returns a new array and leaves note as the earlier version for the update.
    const items = note.items.with(place, { ...note.items[place], completed: !item.completed })
    report(onUpdateNote(stored.id, { items }, note))
  }

  function askToDelete({ id }: StoredNote) {
    // The deletion starts only when the person confirms. Until the note has left notes, the viewer
    // stays open behind the question.
    requestConfirm(t('notes.confirmDelete'), () => report(onDeleteNote(id), t('notes.toastDeleted')), 'danger')
  }

  function edit(note: StoredNote) {
    setEdited(note)
    setViewedId(null)
  }

  return (
    <Page title={t('notes.title')} text={t('notes.subtitle')}>
      <NoteComposer {...props}>
        <Button id="guide-redaguj-email" size="touch" icon={Mail} onClick={() => setIsMailOpen(true)}>
          {t('notes.editorEmailBtn')}
          <Badge tone="accent">KELVO</Badge>
        </Button>
        {props.onOpenTeamBoard && (
          <Button id="guide-tablica-zespolu" size="touch" icon={LayoutDashboard} onClick={props.onOpenTeamBoard}>
            {t('sek.NotesView.tablicaZadanZespolu')}
          </Button>
        )}
      </NoteComposer>

      <div className="mt-3 flex flex-wrap items-center justify-between gap-2">
        <ChipGroup inOneRow label={t('notes.title')} options={filters} value={filter} onChange={setFilter} />
        <SearchInput className="@2xl/area:w-72" placeholder={t('notes.search')} value={search} onChange={setSearch} />
      </div>

      {shown.length === 0 && <EmptyState icon={StickyNote} title={t('notes.noNotes')} className="py-16" />}
      <ul className="grid grid-cols-[repeat(auto-fill,minmax(15.5rem,1fr))] gap-3">
        <InPortions items={shown} portion={notesInPortion}>
          {(note) => (
            <li key={note.id} className="grid min-w-0">
              <NoteCard note={note} onOpen={setViewedId} onPin={pin} onDuplicate={duplicate} />
            </li>
          )}
        </InPortions>
      </ul>

      {viewed && (
        <NoteViewer
          note={viewed}
          onToggleItem={(item) => toggleItem(viewed, item)}
          onDuplicate={() => duplicate(viewed)}
          onDelete={() => askToDelete(viewed)}
          onEdit={() => edit(viewed)}
          onClose={() => setViewedId(null)}
          onAnalyzeAI={props.onAnalyzeAI}
          isAiProcessing={props.isAiProcessing}
        />
      )}
      {edited && <NoteEditWindow note={edited} notebook={props} onClose={() => setEdited(null)} />}
      {isMailOpen && <QuickEmailDraftModal onClose={() => setIsMailOpen(false)} setAiToast={setAiToast} />}
    </Page>
  )
}
