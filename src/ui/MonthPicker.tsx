import { ChevronLeft, ChevronRight, ChevronsLeft, ChevronsRight } from 'lucide-react'
import { type KeyboardEvent, useRef, useState } from 'react'
import { flushSync } from 'react-dom'
import { addDaysIso, calendarAddMonths, localNoon, mondayOfWeek, monthGridDays } from '@/core/time/days'
import { languageOf } from '@/core/texts/languages'
import { localDateKey } from '@/core/time/today'
import { classes } from './classes'
import { IconButton } from './IconButton'
import { useText } from './useText'

interface Props {
  /** `YYYY-MM-DD`, or empty. */
  value: string
  onChange: (day: string) => void
  min?: string
  max?: string
}

const moves: Record<string, ((day: string) => string) | undefined> = {
  ArrowLeft: (day) => addDaysIso(day, -1),
  ArrowRight: (day) => addDaysIso(day, 1),
  ArrowUp: (day) => addDaysIso(day, -7),
  ArrowDown: (day) => addDaysIso(day, 7),
  PageUp: (day) => calendarAddMonths(day, -1),
  PageDown: (day) => calendarAddMonths(day, 1),
  Home: (day) => mondayOfWeek(day),
  End: (day) => addDaysIso(mondayOfWeek(day), 6),
}

/** A month to pick a day from, by pointer or arrow keys. */
export function MonthPicker({ value, onChange, min, max }: Props) {
  const { t, language } = useText('kit')
  const today = localDateKey()
  const [cursor, setCursor] = useState(value || today)
  const grid = useRef<HTMLDivElement>(null)

  const month = cursor.slice(0, 7)
  const days = monthGridDays(cursor)
  const write = (day: string, form: Intl.DateTimeFormatOptions) =>
    localNoon(day).toLocaleDateString(languageOf(language).locale, form)
  const turn = (months: number) => () => setCursor(calendarAddMonths(cursor, months))

  function moveCursor(event: KeyboardEvent) {
    const move = moves[event.key]
    if (!move) return
    event.preventDefault()
    flushSync(() => setCursor(move(cursor)))
    grid.current?.querySelector<HTMLElement>('[tabindex="0"]')?.focus()
  }

  return (
    <div className="w-fit select-none">
      <div className="mb-1 flex items-center touch:*:[button]:w-9">
        <IconButton size="sm" label={t('previousYear')} icon={ChevronsLeft} onClick={turn(-12)} />
        <IconButton size="sm" label={t('previousMonth')} icon={ChevronLeft} onClick={turn(-1)} />
        <p
          aria-live="polite"
          className="flex-1 text-center text-sm font-semibold whitespace-nowrap first-letter:uppercase"
        >
          {write(cursor, { month: 'long', year: 'numeric' })}
        </p>
        <IconButton size="sm" label={t('nextMonth')} icon={ChevronRight} onClick={turn(1)} />
        <IconButton size="sm" label={t('nextYear')} icon={ChevronsRight} onClick={turn(12)} />
      </div>
      <div ref={grid} className="grid grid-cols-7 text-center">
        {days.slice(0, 7).map((day) => (
          <span key={day} aria-hidden className="py-1 text-2xs text-muted">
            {write(day, { weekday: 'short' }).replace('.', '').slice(0, 3)}
          </span>
        ))}
        {days.map((day) => {
          const barred = Boolean((min && day < min) || (max && day > max))
          return (
            <button
              key={day}
              type="button"
              tabIndex={day === cursor ? 0 : -1}
              aria-label={write(day, { dateStyle: 'full' })}
              aria-pressed={day === value}
              aria-current={day === today ? 'date' : undefined}
              aria-disabled={barred}
              onKeyDown={moveCursor}
              onClick={() => barred || onChange(day)}
              className={classes(
                'num h-8 w-9 rounded-md text-sm outline-offset-0 touch:size-11 touch:text-base',
                dayLook({ chosen: day === value, barred, today: day === today, inMonth: day.startsWith(month) }),
              )}
            >
              {Number(day.slice(8))}
            </button>
          )
        })}
      </div>
    </div>
  )
}

function dayLook(day: Record<'chosen' | 'barred' | 'today' | 'inMonth', boolean>): string {
  if (day.chosen) return 'bg-accent font-semibold text-on-accent'
  if (day.barred) return 'cursor-not-allowed text-faint opacity-60'
  if (day.today) return 'bg-accent-soft font-semibold text-accent-text'
  return day.inMonth ? 'hover:bg-fill-strong' : 'text-faint hover:bg-fill-strong'
}
