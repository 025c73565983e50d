/*
 * Puts the leads on a board with its own search, a forecast and a quick view of the selected lead.
 * The records pass through a fixed chain: moves not yet confirmed are laid over them, amounts are
 * removed if they must be hidden, and then deletion, owner and search decide what is shown.
 * Columns and forecast both come from that last result, so they follow the search. The quick view
 * takes its lead from before the filter.
 */
import { List } from 'lucide-react'
import { useState } from 'react'
import { withoutAmounts, withoutPremium } from '../hideAmounts'
import { isOwnLead } from '@/core/leads/leadAccess'
import type { LoadedLead } from '@/core/records/lead'
import { withColon } from '@/core/texts/text'
import { Button } from '@/ui/Button'
import { SearchInput } from '@/ui/SearchInput'
import { useText } from '@/ui/useText'
import { WorkBar } from '@/ui/WorkBar'
import { oncePerLead } from '../oncePerLead'
import { amountText, type BoardActions, columnsOf, forecastOf } from './funnel'
import { KanbanBoard } from './KanbanBoard'
import { KanbanQuickView } from './KanbanQuickView'
import { leadSearch } from './leadSearch'

interface Props {
  leads: readonly LoadedLead[]
  /** Whole records by id, as far as they have been asked for. */
  openedLeads: Record<string, LoadedLead | undefined>
  /** Whose leads the board shows; null for all that it is given. */
  ownerEmail: string | null
  /** The list's search, which the board starts with. */
  searchTerm: string
  /** For an assistant without the finance scope. */
  hidesAmounts: boolean
  actions: BoardActions
  onShowList: () => void
}

/**
 * Wrapped once for the module, so renders share one function instead of making a new one each
 * time.
 */
const unpriced = oncePerLead(withoutAmounts)

export function KanbanView({ leads, openedLeads, ownerEmail, searchTerm, hidesAmounts, actions, onShowList }: Props) {
  const { t } = useText()
  // The prop gives only the starting value; a later change of the list's search does not reach the
  // board.
  const [search, setSearch] = useState(searchTerm)
  const [selectedId, setSelectedId] = useState<string | null>(null)
  // Moves are looked up by record identity, so the hook must get the `leads` as they came.
  // Stripping amounts beforehand could hand it other objects, and the moves would no longer match.
  const [moved, move] = useMoves(leads, actions)
  const movedLeads = hidesAmounts ? moved.map(unpriced) : moved

  const isFound = leadSearch(search)
  const shown = movedLeads.filter(
    (lead) => !lead.deleted && (!ownerEmail || isOwnLead(lead, { email: ownerEmail })) && isFound(lead),
  )
  // Searched among the unfiltered leads, so the quick view stays open when typing hides its card.
  // Going by id also picks up a replaced record; if the lead leaves the list, the view goes too.
  const selected = movedLeads.find(({ id }) => id === selectedId)
  const history = selected && openedLeads[selected.id]?.history

  // The view opens at once with the list's copy, and the refresh is asked for alongside it.
  function select(leadId: string) {
    setSelectedId(leadId)
    actions.refreshLeadCache(leadId)
  }

  return (
    <div className="flex h-full flex-col">
      <WorkBar
        title={t('nav.kanban')}
        views={
          !hidesAmounts && (
            <span className="num text-muted">
              {withColon(t('kanban.forecast'))}{' '}
              <b className="font-semibold text-text">{amountText(forecastOf(shown), t)}</b>
            </span>
          )
        }
        actions={
          <>
            <SearchInput
              className="w-65 narrow:w-34"
              placeholder={t('app.searchPlaceholder')}
              value={search}
              onChange={setSearch}
            />
            <Button compact icon={List} onClick={onShowList}>
              {t('kanban.showList')}
            </Button>
          </>
        }
      />
      <KanbanBoard columns={columnsOf(shown)} actions={actions} onMove={move} onSelect={select} />
      {selected && (
        <KanbanQuickView
          lead={selected}
          history={hidesAmounts ? history?.map(withoutPremium) : history}
          actions={actions}
          onClose={() => setSelectedId(null)}
        />
      )}
    </div>
  )
}

/** Only the server changes the list's records. A dropped card lies in its new column until its record is replaced. */
function useMoves(leads: readonly LoadedLead[], { updateLeadStatus }: BoardActions) {
  // Keyed by the record object and not by its id. When a new object arrives for the same lead, the
  // lookup misses and the server's status counts again, with no entry to clear.
  const [moves, setMoves] = useState(new Map<LoadedLead, string>())

  async function move({ id }: LoadedLead, status: string) {
    // The dropped card may be a copy made below with a changed status, so the original is found
    // again by id. A lead that has left the list is ignored.
    const record = leads.find((lead) => lead.id === id)
    if (!record) return
    // A new Map is needed for React to notice the change. Building on the earlier one keeps the
    // entries of other moves still under way.
    const lay = (where: string) => setMoves((earlier) => new Map(earlier).set(record, where))
    lay(status)
    // A refused move puts the record's own status back: a card taken from A to B returns to A.
    if (!(await updateLeadStatus(id, status))) lay(record.status)
  }

  const movedLeads = leads.map((lead) => {
    // Leads without a move are passed on as the same objects; only moved ones are copied.
    const status = moves.get(lead)
    return status ? { ...lead, status } : lead
  })
  return [movedLeads, move] as const
}
