import { Plus } from 'lucide-react'
import { useEffect, useRef } from 'react'
import { opisBlokady } from '@/core/time/calendarBlocks'
import { dayItemKey } from '@/core/time/dayItems'
import type { CalendarItem } from '@/core/records/calendar'
import { classes } from '@/ui/classes'
import { IconButton } from '@/ui/IconButton'
import { useText } from '@/ui/useText'
import type { CalendarDay, DayHandling } from './calendarDays'
import { longWeekday, shortWeekday } from './calendarLabels'
import { DayNumber } from './DayNumber'
import { ItemCard } from './ItemCard'
import { dropTarget, dropTargetLook } from './movable'
import { SpanBars } from './SpanBars'

interface Handling extends DayHandling {
  colleagueOf: (item: CalendarItem) => string | undefined
  onAdd: (day: string) => void
  onBriefing: (item: CalendarItem) => void
}

interface Props extends Handling {
  days: readonly CalendarDay[]
  currentDate: Date
}

/** A week side by side, or one day under the other where a column could not hold whole words; or a single day. */
export function DayColumns({ days, currentDate, ...handling }: Props) {
  const isAlone = days.length === 1
  const columns = useRef<HTMLDivElement>(null)

  // One under the other, today may lie below the fold. "Today" sets the date anew also when it is the same day.
  useEffect(() => {
    const today = columns.current?.querySelector('[data-today]')
    if (today && today.getBoundingClientRect().top > innerHeight / 2) today.scrollIntoView()
  }, [currentDate, isAlone])

  return (
    <div
      ref={columns}
      className={classes(
        'grid flex-1 grid-cols-1',
        !isAlone && '@max-5xl/area:content-start @max-5xl/area:divide-y wide:grid-cols-7 wide:divide-x',
      )}
    >
      {days.map((day) => (
        <DayColumn key={day.key} day={day} isAlone={isAlone} {...handling} />
      ))}
    </div>
  )
}

function DayColumn(props: Handling & { day: CalendarDay; isAlone: boolean }) {
  const { day, isAlone, colorOf, colleagueOf, onOpen, onBriefing } = props
  const { t, language } = useText()

  return (
    <section
      {...dropTarget(day, language)}
      data-today={day.isToday || undefined}
      className={classes(
        '@container flex min-w-0 flex-col gap-1.5 px-3 pb-3 @2xl/area:scroll-mt-16 not-has-[>:nth-child(2)]:pb-0',
        isAlone ? '@2xl/area:px-5 @2xl/area:*:max-w-200' : '@2xl/area:px-5 wide:px-1.5',
        day.isOff && !isAlone ? 'bg-fill' : 'bg-surface',
        dropTargetLook,
      )}
    >
      <header className="flex h-11 flex-none items-center justify-between bg-inherit touch:h-13 wide:sticky wide:z-1 low:wide:top-0 not-low:wide:top-16.25">
        <button
          type="button"
          onClick={() => props.onShowDay(day.date)}
          className={classes(
            'flex h-8 min-w-0 items-center gap-1.5 rounded-md pr-1 text-sm touch:h-11 wide:pl-1',
            day.isToday ? 'font-semibold text-accent-text' : 'text-muted hover:text-text',
          )}
        >
          <DayNumber day={day} className="text-base" />
          <span className="truncate @3xs:hidden">{shortWeekday(day.date, language)}</span>
          <span className="@max-3xs:hidden">{longWeekday(day.date, language)}</span>
        </button>
        <IconButton idle size="sm" icon={Plus} label={t('calendar.addEntry')} onClick={() => props.onAdd(day.key)} />
      </header>

      {day.holiday && <p className="px-1 text-xs font-medium text-soft">{day.holiday}</p>}
      {day.blocks.map((block) => (
        <p
          key={block.id}
          title={opisBlokady(block)}
          className="num rounded-md border border-dashed border-line-field px-2 py-1.25 text-xs/4 wrap-anywhere text-muted"
        >
          {`${block.od} ${t('sek.CalendarView.do')} ${block.do} · ${block.etykieta || t('blokadyKalendarza.bezZaproszen')}`}
        </p>
      ))}
      <SpanBars day={day} colorOf={colorOf} onOpen={onOpen} />
      {day.singles.map((item) => (
        <ItemCard
          key={dayItemKey(item)}
          item={item}
          color={colorOf(item)}
          colleague={colleagueOf(item)}
          isCut={!isAlone}
          t={t}
          onOpen={onOpen}
          onBriefing={onBriefing}
        />
      ))}
    </section>
  )
}
