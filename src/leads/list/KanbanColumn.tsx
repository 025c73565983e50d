/*
 * Draws one stage of the board: a heading with the number of leads and their forecast, above a
 * scrolling windowed list of cards. It holds no state; the parent decides which leads belong here,
 * what they add up to and how a card is drawn. The status is also written to `data-drop`, so the
 * stage can be read from the element itself.
 */
import type { ReactNode } from 'react'
import { statusLabel } from '@/core/leads/leadVocabulary'
import type { LoadedLead } from '@/core/records/lead'
import { withColon } from '@/core/texts/text'
import { classes } from '@/ui/classes'
import { Count } from '@/ui/Count'
import { useText } from '@/ui/useText'
import { WindowedList } from '@/ui/WindowedList'
import { amountText } from './funnel'

interface Props {
  status: string
  edge: string
  leads: readonly LoadedLead[]
  /**
   * The forecast line is drawn only above zero. The header has a fixed height, so the list starts
   * at the same place with or without it.
   */
  total: number
  /** A card is held over it. */
  isTarget: boolean
  /** The card that stays drawn out of sight, to keep the focus. */
  keptId: string | null
  /**
   * Called for a lead when the list draws its row, so the column needs to know nothing about the
   * card.
   */
  children: (lead: LoadedLead) => ReactNode
}

/**
 * Kept outside the component so that the list gets the same function on each render.
 */
const idOf = (lead: LoadedLead) => lead.id

export function KanbanColumn({ status, edge, leads, total, isTarget, keptId, children }: Props) {
  const { t } = useText()
  return (
    <section
      data-drop={status}
      aria-label={statusLabel(status, t)}
      className={classes(
        'flex min-w-44 flex-1 flex-col rounded-t-xs rounded-b-lg border-t-3 transition-colors',
        edge,
        isTarget ? 'bg-accent-soft ring-2 ring-accent' : 'bg-fill',
      )}
    >
      <header className="h-15 flex-none px-3 pt-2.5">
        <div className="flex items-center gap-2">
          <h2 className="truncate font-semibold">{statusLabel(status, t)}</h2>
          <Count value={leads.length} />
        </div>
        {total > 0 && (
          <p className="caption num truncate">{`${withColon(t('kanban.forecast'))} ${amountText(total, t)}`}</p>
        )}
      </header>
      <div className="min-h-0 flex-1 overflow-y-auto pb-1 [scrollbar-width:thin]">
        {leads.length === 0 && <p className="caption px-3 py-2">{t('kanban.emptyStage')}</p>}
        <WindowedList items={leads} itemKey={idOf} rowHeight={90} keepKey={keptId}>
          {(lead) => <div className="px-2 py-1">{children(lead)}</div>}
        </WindowedList>
      </div>
    </section>
  )
}
