import type { HistoryEntry } from '@/core/records/lead'
import type { CardProps } from '../cardProps'
import { HistoryEntryRow } from './HistoryEntryRow'

export function Timeline({ card, entries }: { card: CardProps; entries: HistoryEntry[] }) {
  const { lead, viewer, actions } = card

  return (
    <ol>
      {entries.map((entry) => (
        <HistoryEntryRow
          key={`${entry.id} ${entry.date}`}
          entry={entry}
          leadId={lead.id}
          author={viewer.nameOf(entry.user)}
          // A manager must not replace or remove what he may not read.
          actions={entry.id && !lead.isMaskedByRodo ? actions : undefined}
        />
      ))}
    </ol>
  )
}
