import type { ReactNode } from 'react'
import { Badge } from '@/ui/Badge'
import type { DayAgendaEntry } from './agendas'

interface Props {
  title: ReactNode
  entries: readonly DayAgendaEntry[]
  /** The hour that is being proposed: an entry at it stands out. */
  time: string
}

export function DayAgenda({ title, entries, time }: Props) {
  return (
    <div>
      <p className="caption mb-1">{title}</p>
      <div className="flex flex-wrap gap-1.5">
        {entries.map((entry) => (
          <Badge key={entry.meetingId} tone={entry.time === time ? 'danger' : 'neutral'}>
            {entry.time || '—'} · {entry.label}
          </Badge>
        ))}
      </div>
    </div>
  )
}
