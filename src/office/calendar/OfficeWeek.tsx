import { translateStoredValue } from '@/core/text'
import { weekdayOfIso } from '@/core/time/days'
import { weekdayName } from '@/core/time/formatDates'
import { classes } from '@/ui/classes'
import { Dot } from '@/ui/Dot'
import { softTones } from '@/ui/tones'
import { useText } from '@/ui/useText'
import { calendarSlots, type OfficeDay, type OfficeSlot, officeSlots, ownerName } from './calendarGrid'
import { EntryChip, type OfficeCalendarView } from './EntryChip'
import { entryTexts, takenText } from './entryTexts'

interface Props extends OfficeCalendarView {
  onShowDay: (date: string) => void
}

const hours = 'sticky left-0 z-1 bg-surface'

/** A phone has no room for the whole week: it begins with today. */
function showToday(week: HTMLElement | null) {
  const today = week?.querySelector('[aria-current=date]')
  const first = today?.parentElement?.children[1]
  if (week && today && first) week.scrollLeft = today.getBoundingClientRect().left - first.getBoundingClientRect().left
}

const columns = 'grid min-w-160 grid-cols-[3rem_repeat(7,minmax(0,1fr))]'

export function OfficeWeek({ days, today, onShowDay, ...cell }: Props) {
  const { t } = useText('sek.BossCalendarPanel')
  const columnsOfSlots = days.map((day) => ({ day, slots: officeSlots(day, cell.owners) }))

  return (
    <div ref={showToday} className="overflow-x-auto">
      <div className={classes(columns, 'border-t')}>
        <span className={hours} />
        {days.map((day) => (
          <button
            key={day.date}
            type="button"
            aria-current={day.date === today ? 'date' : undefined}
            title={day.absences
              .map(({ owner, absence }) => `${ownerName(owner)}: ${translateStoredValue(absence.kind)}`)
              .join(' · ')}
            className={classes(
              'flex min-h-11 flex-col items-center border-l py-1 -outline-offset-2 hover:bg-fill',
              day.absences.length > 0 && 'bg-warning-soft',
            )}
            onClick={() => onShowDay(day.date)}
          >
            <span className="caption">{weekdayName(weekdayOfIso(day.date) ?? 0, 'short')}</span>
            <span
              className={classes(
                'num flex size-6 items-center justify-center rounded-full text-sm font-semibold',
                day.date === today && 'bg-accent text-on-accent',
              )}
            >
              {Number(day.date.slice(8))}
            </span>
            {day.absences.length > 0 && (
              <span className="text-2xs font-semibold text-warning-text">
                {day.isClosed ? t('urlop') : `${day.absences.length}×`}
              </span>
            )}
          </button>
        ))}
      </div>
      {calendarSlots.map((time, row) => (
        <div key={time} className={columns}>
          <span className={classes(hours, 'caption num pt-0.5 pr-1.5 text-right')}>{time.endsWith(':00') && time}</span>
          {columnsOfSlots.map(({ day, slots }) => (
            <SlotCell key={day.date} day={day} slot={slots[row]} {...cell} />
          ))}
        </div>
      ))}
    </div>
  )
}

interface CellProps extends Omit<OfficeCalendarView, 'days' | 'today'> {
  day: OfficeDay
  slot: OfficeSlot
}

function SlotCell({ day, slot, onBook, toneOf, onOpen }: CellProps) {
  const { t } = useText('sek.BossCalendarPanel')
  const { time, entries, running, free, isFree } = slot
  if (entries.length > 0) {
    return (
      <div className="flex min-w-0 flex-col gap-0.5 border-t border-l p-0.5">
        {entries.map((entry) => (
          <EntryChip key={`${entry.id} ${entry.bossEmail}`} entry={entry} toneOf={toneOf} onOpen={onOpen} />
        ))}
      </div>
    )
  }
  const name = isFree ? t('umowNa', { d: day.date, slot: time }) : takenText(day, slot, t)
  const [first] = isFree ? [] : running
  return (
    <button
      type="button"
      title={name}
      aria-label={name}
      disabled={!isFree && !first}
      className={classes(
        'flex min-h-7 items-center gap-0.5 border-l px-1 -outline-offset-2 touch:min-h-11',
        first ? softTones[toneOf(first.bossEmail)] : 'border-t hover:bg-accent-soft disabled:bg-fill',
      )}
      onClick={() => (first ? onOpen(first) : onBook(day.date, time, free))}
    >
      {first && time === calendarSlots[0] && (
        <span className="truncate text-2xs font-medium">{entryTexts(first).label}</span>
      )}
      {isFree && running.map((entry) => <Dot key={`${entry.id} ${entry.bossEmail}`} tone={toneOf(entry.bossEmail)} />)}
    </button>
  )
}
