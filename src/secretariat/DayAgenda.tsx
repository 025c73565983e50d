import type { ReactNode } from 'react'
import { collide, type Taking } from '@/core/time/takenTime'
import { Badge } from '@/ui/Badge'
import type { DayAgendaEntry } from './agendas'

interface Props {
  title: ReactNode
  entries: readonly DayAgendaEntry[]
  /** What is being proposed: the entries in its way stand out. */
  planned: Taking
}

export function DayAgenda({ title, entries, planned }: Props) {
  return (
    <div>
      <p className="caption mb-1">{title}</p>
      <div className="flex flex-wrap gap-1.5">
        {entries.map((entry) => (
          <Badge key={entry.meetingId} tone={collide(entry.meeting, planned) ? 'danger' : 'neutral'}>
            {entry.time || '—'} · {entry.label}
          </Badge>
        ))}
      </div>
    </div>
  )
}
