import type { CSSProperties } from 'react'
import { translateMask } from '@/core/leads/maskLead'
import { dayItemKey } from '@/core/time/dayItems'
import { classes } from '@/ui/classes'
import { pressableRow } from '@/ui/pressableRow'
import { useText } from '@/ui/useText'
import type { CalendarDay, DayHandling } from './calendarDays'
import { itemKind } from './calendarItem'
import { DayNumber } from './DayNumber'
import { dropTarget, dropTargetLook, movable, movableLook } from './movable'
import { SpanBars } from './SpanBars'

const itemsInCell = 3

/** Six weeks from Monday; the days outside `month` are grey and in light type, which stays readable. */
export function MonthGrid({ days, month, ...handling }: DayHandling & { days: readonly CalendarDay[]; month: number }) {
  const { t } = useText()
  return (
    <div className="grid flex-1 grid-cols-7 grid-rows-[auto_repeat(6,1fr)]">
      {t('calendar.days')
        .split(',')
        .map((name) => (
          <span key={name} className="caption border-b px-1.5 py-2 @2xl/area:px-2.5">
            {name}
          </span>
        ))}
      {days.map((day) => (
        <MonthCell key={day.key} day={day} isOutside={day.date.getMonth() !== month} {...handling} />
      ))}
    </div>
  )
}

function MonthCell({
  day,
  isOutside,
  colorOf,
  onShowDay,
  onOpen,
}: DayHandling & { day: CalendarDay; isOutside: boolean }) {
  const { t, language } = useText()
  const showDay = () => onShowDay(day.date)

  return (
    <section
      {...pressableRow(showDay)}
      {...dropTarget(day, language)}
      className={classes(
        'flex min-h-22 min-w-0 cursor-pointer flex-col gap-0.5 border-b pb-1 text-2xs shadow-[inset_-1px_0_var(--color-line)] -outline-offset-2 @2xl/area:text-xs',
        day.isToday ? 'bg-accent-soft' : day.isOff && 'bg-fill',
        isOutside && 'text-muted *:grayscale',
        dropTargetLook,
      )}
    >
      <header className="flex items-center gap-1 px-0.5 pt-1 @2xl/area:px-1.5">
        <DayNumber day={day} className={classes('text-sm', isOutside && !day.isToday && 'font-normal! text-muted!')} />
        <span className="truncate text-soft narrow:sr-only" title={day.holiday}>
          {day.holiday}
        </span>
      </header>
      <SpanBars isJoined day={day} colorOf={colorOf} onOpen={onOpen} />
      {day.singles.slice(0, itemsInCell).map((item) => (
        <article
          key={dayItemKey(item)}
          {...movable(item, showDay)}
          style={{ '--edge': colorOf(item) } as CSSProperties}
          className={classes(
            'mx-0.5 overflow-hidden rounded-sm bg-surface pl-1.5 leading-5 whitespace-nowrap shadow-[inset_3px_0_var(--edge)] inset-ring inset-ring-line @2xl/area:mx-1.5 @2xl/area:px-2 @2xl/area:text-ellipsis',
            item.completed && 'text-muted line-through decoration-faint',
            movableLook,
          )}
        >
          {itemKind(item) === 'business' && <span className="narrow:hidden">💼 </span>}
          <span className="num @2xl/area:text-muted">{item.time}</span>{' '}
          <span className={item.time && 'narrow:sr-only'}>{translateMask(item.leadName) || t('calendar.task')}</span>
        </article>
      ))}
      {day.singles.length > itemsInCell && (
        <span className="num px-2 leading-4 font-medium text-muted @2xl/area:px-3">
          +{day.singles.length - itemsInCell}
        </span>
      )}
    </section>
  )
}
