// The two columns of a row that say how far the lead has come and what is next.
import { CalendarDays, Phone, StickyNote } from 'lucide-react'
import { translateMask } from '@/core/leads/maskLead'
import { classes } from '@/ui/classes'
import type { Icon } from '@/ui/icon'
import { StatusBadge } from '@/ui/StatusBadge'
import { useText } from '@/ui/useText'
import { listAnchors } from '../guideAnchors'
import { lastNoteOf, relationshipTemperature } from './rowFacts'
import type { RowProps } from './rowTypes'

type Props = Omit<RowProps, 'actions'>

const temperatures = {
  1: { labelKey: 'lead.tempCold', look: 'bg-info' },
  2: { labelKey: 'lead.tempWarm', look: 'bg-meeting-dot' },
  3: { labelKey: 'lead.tempHot', look: 'bg-danger' },
}

export function RowStatus({ row: { lead, isOpen, isAnchor, now }, setting }: Props) {
  return (
    <span
      id={isAnchor ? listAnchors.status : undefined}
      className="flex min-w-0 items-center gap-1.5 [grid-area:status]"
    >
      {setting.rowPreferences.showStatusBadge !== false && <StatusBadge status={lead.status} />}
      {isOpen && !lead.deleted && <Temperature level={relationshipTemperature(lead, now)} />}
    </span>
  )
}

function Temperature({ level }: { level: 1 | 2 | 3 }) {
  const { t } = useText()
  const { labelKey, look } = temperatures[level]
  return (
    <span role="img" title={t(labelKey)} aria-label={t(labelKey)} className="flex gap-0.5">
      {Array.from({ length: level }, (_, dot) => (
        <span key={dot} className={classes('size-1.5 rounded-full', look)} />
      ))}
    </span>
  )
}

const noteIcons: Record<string, Icon | undefined> = { call: Phone, meeting: CalendarDays }

export function RowNextStep({ row: { lead, nextMeeting, isLeadOverdue }, setting }: Props) {
  const { showNextMeeting, showLastNote, priorityMode } = setting.rowPreferences
  const meeting = showNextMeeting === false || lead.deleted ? null : nextMeeting
  const showsNote = showLastNote && !lead.isMaskedByRodo && !(priorityMode && nextMeeting)
  const note = showsNote ? lastNoteOf(lead, setting.hidesAmounts) : null
  if (!meeting && !note) return null
  const NoteIcon = noteIcons[note?.type ?? ''] ?? StickyNote

  return (
    <div className="min-w-0 py-1 text-sm [grid-area:next] narrow:ml-2.5">
      {meeting && (
        <div className={classes('date truncate', isLeadOverdue && 'font-semibold text-danger-text')}>
          {meeting.date}
        </div>
      )}
      {meeting?.notes && (
        <div className="caption truncate leading-4 narrow:hidden">
          {translateMask(meeting.notes.replace('🤖 ', ''))}
        </div>
      )}
      {note && (
        <div
          title={note.content}
          className={classes('caption leading-4 narrow:hidden', meeting ? 'truncate' : 'line-clamp-2')}
        >
          <NoteIcon size={12} className="mr-1 inline align-[-1px]" />
          {note.content}
        </div>
      )}
    </div>
  )
}
