import { translateStoredValue } from '@/core/texts/text'
import { weekdayOfIso } from '@/core/time/days'
import { weekdayName } from '@/core/time/formatDates'
import { Button } from '@/ui/Button'
import { classes } from '@/ui/classes'
import { Dot } from '@/ui/Dot'
import { scrollStrip } from '@/ui/scrollStrip'
import { softTones } from '@/ui/tones'
import { useText } from '@/ui/useText'
import {
  calendarSlots,
  entriesWithoutHour,
  type OfficeDay,
  type OfficeSlot,
  officeSlots,
  ownerName,
} from './calendarGrid'
import { EntryChip, type OfficeCalendarView } from './EntryChip'
import { entryTexts, takenText } from './entryTexts'
import { HolidayName } from './HolidayName'

interface Props extends OfficeCalendarView {
  onShowDay: (date: string) => void
}

const columns = 'grid grid-cols-[3rem_repeat(7,minmax(0,1fr))]'

/** A grid of half hours, or one day under the other where a column could not hold a name. */
export function OfficeWeek(props: Props) {
  return (
    <>
      <div className="@max-5xl/area:hidden">
        <WeekGrid {...props} />
      </div>
      <div className="divide-y border-t wide:hidden">
        {props.days.map((day) => (
          <StackedDay key={day.date} day={day} {...props} />
        ))}
      </div>
    </>
  )
}

function StackedDay({ day, today, onShowDay, owners, toneOf, onOpen, onBook }: Props & { day: OfficeDay }) {
  const { t } = useText('sek.BossCalendarPanel')
  const { date, entries, isClosed } = day
  const free = date < today ? [] : officeSlots(day, owners).filter((slot) => slot.isFree && slot.entries.length === 0)

  return (
    <section aria-label={date} className="flex flex-col gap-2 px-3 pb-3">
      <button
        type="button"
        aria-current={date === today ? 'date' : undefined}
        className={classes(
          'flex min-h-11 items-center gap-2 text-left font-semibold',
          date === today && 'text-accent-text',
        )}
        onClick={() => onShowDay(date)}
      >
        {weekdayName(weekdayOfIso(date) ?? 0)} <span className="num">{Number(date.slice(8))}</span>
        <HolidayName date={date} />
        {isClosed && <span className="text-xs text-warning-text">{t('urlop')}</span>}
      </button>
      {entries.map((entry) => {
        const { label, topic, when } = entryTexts(entry)
        return (
          <button
            key={`${entry.id} ${entry.bossEmail}`}
            type="button"
            className={classes('min-h-11 rounded-md px-3 py-1.5 text-left text-sm', softTones[toneOf(entry.bossEmail)])}
            onClick={() => onOpen(entry)}
          >
            <span className="num">{when}</span> <strong>{label}</strong> {topic}
          </button>
        )
      })}
      {free.length > 0 && (
        <div ref={scrollStrip} role="group" aria-label={t('wolne')} className="strip items-center gap-2">
          <span className="caption flex-none">{t('wolne')}</span>
          {free.map((slot) => (
            <Button
              key={slot.time}
              size="sm"
              aria-label={t('umowNa', { d: date, slot: slot.time })}
              className="num flex-none"
              onClick={() => onBook(date, slot.time, slot.free)}
            >
              {slot.time}
            </Button>
          ))}
        </div>
      )}
    </section>
  )
}

function WeekGrid({ days, today, onShowDay, ...cell }: Props) {
  const { t } = useText('sek.BossCalendarPanel')
  const columnsOfSlots = days.map((day) => ({ day, slots: officeSlots(day, cell.owners) }))
  const withoutHour = days.map(entriesWithoutHour)

  return (
    <>
      <div className={classes(columns, 'border-t')}>
        <span />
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
            <HolidayName date={day.date} />
            {day.absences.length > 0 && (
              <span className="text-2xs font-semibold text-warning-text">
                {day.isClosed ? t('urlop') : `${day.absences.length}×`}
              </span>
            )}
          </button>
        ))}
      </div>
      {withoutHour.some((entries) => entries.length > 0) && (
        <div className={classes(columns, 'border-t')}>
          <span />
          {withoutHour.map((entries, column) => (
            <div key={days[column].date} className="flex min-w-0 flex-col gap-0.5 border-l p-0.5">
              {entries.map((entry) => (
                <EntryChip key={`${entry.id} ${entry.bossEmail}`} entry={entry} {...cell} />
              ))}
            </div>
          ))}
        </div>
      )}
      {calendarSlots.map((time, row) => (
        <div key={time} className={columns}>
          <span className="caption num pt-0.5 pr-1.5 text-right">{time.endsWith(':00') && time}</span>
          {columnsOfSlots.map(({ day, slots }) => (
            <SlotCell key={day.date} day={day} slot={slots[row]} {...cell} />
          ))}
        </div>
      ))}
    </>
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
