import { translateStoredValue } from '@/core/text'
import { weekdayOfIso } from '@/core/time/days'
import { weekdayName } from '@/core/time/formatDates'
import type { OfficeCalendarEntry } from '@/secretariat/agendas'
import { classes } from '@/ui/classes'
import { useText } from '@/ui/useText'
import { calendarSlots, type OfficeDay, ownerName, slotOf } from './calendarGrid'
import { EntryChip, type OfficeCalendarView } from './EntryChip'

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

/** Each slot of each day, by `date time`. */
function entriesBySlot(days: readonly OfficeDay[]): Map<string, OfficeCalendarEntry[]> {
  const slots = new Map<string, OfficeCalendarEntry[]>()
  for (const entry of days.flatMap(({ entries }) => entries)) {
    const key = `${entry.date} ${slotOf(entry.time)}`
    slots.set(key, [...(slots.get(key) ?? []), entry])
  }
  return slots
}

export function OfficeWeek({ days, today, onShowDay, onBook, ...chip }: Props) {
  const { t } = useText('sek.BossCalendarPanel')
  const slots = entriesBySlot(days)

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
      {calendarSlots.map((slot) => (
        <div key={slot} className={columns}>
          <span className={classes(hours, 'caption num pt-0.5 pr-1.5 text-right')}>{slot.endsWith(':00') && slot}</span>
          {days.map(({ date, isClosed }) => {
            const entries = slots.get(`${date} ${slot}`)
            if (entries) {
              return (
                <div key={date} className="flex min-w-0 flex-col gap-0.5 border-t border-l p-0.5">
                  {entries.map((entry) => (
                    <EntryChip key={entry.id} entry={entry} {...chip} />
                  ))}
                </div>
              )
            }
            const name = isClosed ? t('nieobecnoscNieUmawiajNaTenDzien') : t('umowNa', { d: date, slot })
            return (
              <button
                key={date}
                type="button"
                title={name}
                aria-label={name}
                disabled={isClosed}
                className="min-h-7 border-t border-l -outline-offset-2 hover:bg-accent-soft disabled:bg-fill touch:min-h-11"
                onClick={() => onBook(date, slot)}
              />
            )
          })}
        </div>
      ))}
    </div>
  )
}
