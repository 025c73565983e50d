import { Lock } from 'lucide-react'
import type { OfficeCalendarEntry } from '@/secretariat/agendas'
import { classes } from '@/ui/classes'
import { softTones, type Tone } from '@/ui/tones'
import type { DiaryOwner, OfficeDay } from './calendarGrid'
import { entryTexts } from './entryTexts'

/** What each of the three views is drawn from. */
export interface OfficeCalendarView {
  days: readonly OfficeDay[]
  today: string
  toneOf: (email: string) => Tone
  onOpen: (entry: OfficeCalendarEntry) => void
  /** Whose calendars are shown. */
  owners: readonly DiaryOwner[]
  onBook: (date: string, time: string, free: readonly DiaryOwner[]) => void
}

interface Props extends Pick<OfficeCalendarView, 'toneOf' | 'onOpen'> {
  entry: OfficeCalendarEntry
}

/** An entry in the cell of a week or a month. */
export function EntryChip({ entry, toneOf, onOpen }: Props) {
  const { time, kind, bossEmail } = entry
  const { label, topic, when } = entryTexts(entry)
  const name = `${time} ${label}`.trim()
  return (
    <button
      type="button"
      title={`${when} ${label} — ${topic}`.trim()}
      className={classes(
        'flex min-h-6 w-full min-w-0 items-center gap-1 rounded-sm px-1 text-left text-2xs font-medium touch:min-h-11',
        softTones[toneOf(bossEmail)],
      )}
      onClick={() => onOpen(entry)}
    >
      {kind === 'private' && <Lock size={10} />}
      <span className="truncate">{name}</span>
    </button>
  )
}
