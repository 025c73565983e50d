import { translateStoredValue } from '@/core/texts/text'
import { weekdayName, weekdaysFromMonday } from '@/core/time/formatDates'
import { classes } from '@/ui/classes'
import { pressableRow } from '@/ui/pressableRow'
import { useText } from '@/ui/useText'
import { type OfficeDay, ownerName } from './calendarGrid'
import { EntryChip, type OfficeCalendarView } from './EntryChip'
import { HolidayName } from './HolidayName'

interface Props extends OfficeCalendarView {
  /** `YYYY-MM`; the days of its neighbours are dimmed. */
  month: string
  /** With several people an absence needs a name. */
  namesPeople: boolean
  onShowDay: (date: string) => void
}

const mostEntries = 3

export function OfficeMonth({ days, today, month, namesPeople, onShowDay, ...chip }: Props) {
  const { t } = useText('sek.BossCalendarPanel')

  function absenceHint({ owner, absence }: OfficeDay['absences'][number]): string {
    const note = absence.note && ` — ${absence.note}`
    return t('do', { p0: ownerName(owner), kind: translateStoredValue(absence.kind), to: absence.to, p3: note })
  }

  return (
    <div className="overflow-x-auto">
      <div className="grid min-w-140 grid-cols-7 border-t">
        {weekdaysFromMonday.map((weekday) => (
          <p key={weekday} className="caption py-1 text-center">
            {weekdayName(weekday, 'short')}
          </p>
        ))}
        {days.map((day) => (
          <div
            key={day.date}
            role="group"
            aria-label={day.date}
            {...pressableRow(() => onShowDay(day.date))}
            title={t('pokazTamUmowiszIZmieniszTerminy', { d: day.date })}
            className={classes(
              'flex min-h-24 min-w-0 cursor-pointer flex-col gap-0.5 border-t border-l p-1 -outline-offset-2 hover:bg-fill',
              day.absences.length > 0 && 'bg-warning-soft',
            )}
          >
            <span
              className={classes(
                'num flex size-6 items-center justify-center self-end rounded-full text-xs',
                day.date === today && 'bg-accent font-semibold text-on-accent',
                !day.date.startsWith(month) && 'text-muted',
              )}
            >
              {Number(day.date.slice(8))}
            </span>
            <HolidayName date={day.date} />
            {day.absences.map((away) => (
              <span
                key={away.owner.bossUid}
                title={absenceHint(away)}
                className="truncate text-2xs font-semibold text-warning-text"
              >
                {namesPeople ? ownerName(away.owner) : translateStoredValue(away.absence.kind)}
              </span>
            ))}
            {day.entries.slice(0, mostEntries).map((entry) => (
              <EntryChip key={`${entry.id} ${entry.bossEmail}`} entry={entry} {...chip} />
            ))}
            {day.entries.length > mostEntries && (
              <span className="caption">
                +{day.entries.length - mostEntries} {t('wiecej')}
              </span>
            )}
          </div>
        ))}
      </div>
    </div>
  )
}
