import { withoutPremium } from '../../hideAmounts'
import type { HistoryEntry } from '@/core/records/lead'
import { firstClickOnly } from '@/ui/firstClickOnly'
import { InPortions } from '@/ui/InPortions'
import type { CardProps } from '../cardProps'
import { HistoryEntryRow } from './HistoryEntryRow'

export function Timeline({ card, entries }: { card: CardProps; entries: HistoryEntry[] }) {
  const { lead, viewer, actions } = card

  return (
    <ol {...firstClickOnly}>
      <InPortions items={entries} portion={100}>
        {(stored) => {
          const entry = viewer.hidesAmounts ? withoutPremium(stored) : stored
          return (
            <HistoryEntryRow
              key={`${entry.id} ${entry.date}`}
              entry={entry}
              leadId={lead.id}
              author={viewer.nameOf(entry.user)}
              // Nobody may replace or remove what is hidden from him.
              actions={viewer.mayWrite && entry.id && entry === stored && !lead.isMaskedByRodo ? actions : undefined}
            />
          )
        }}
      </InPortions>
    </ol>
  )
}
