/*
 * Draws one day's share of the entries that last several days, as one button per item in
 * `day.spans`. The first day's piece carries the topic; later pieces repeat it behind an arrow, or
 * stay blank when `isJoined`. Each piece hands the whole item to `onOpen`, and the colour from
 * `colorOf` also decides the ink.
 */
import { dayItemKey } from '@/core/time/dayItems'
import type { CalendarItem } from '@/core/records/calendar'
import { classes } from '@/ui/classes'
import { useText } from '@/ui/useText'
import type { CalendarDay, DayHandling } from './calendarDays'

interface Props extends Pick<DayHandling, 'colorOf' | 'onOpen'> {
  day: CalendarDay
  /** In a month the pieces of neighbouring days form one strip, which is named once. */
  isJoined?: boolean
}

/** One day's pieces of the entries over several days. */
export function SpanBars({ day, isJoined, colorOf, onOpen }: Props) {
  const { t } = useText()

  return day.spans.map((item) => {
    const isFirstDay = item.date === day.key
    const color = colorOf(item)
    return (
      <button
        key={dayItemKey(item)}
        type="button"
        title={item.topic}
        disabled={item._rodoBusy}
        onClick={() => onOpen(item)}
        style={{ background: color, color: inkOn(color) }}
        className={classes(
          'flex flex-none items-center justify-between gap-1.5 overflow-hidden font-semibold',
          isJoined ? stripLook(item, day.key) : 'h-9 rounded-md px-2 text-xs not-touch:h-6',
        )}
      >
        <span className="truncate">
          {isFirstDay ? item.topic || t('calendar.task') : !isJoined && `↔ ${item.topic}`}
        </span>
        {isFirstDay && !isJoined && <span className="date flex-none @max-[8.5rem]:hidden">→ {item.endDate}</span>}
      </button>
    )
  })
}

/**
 * Rounds and insets an end only where the entry begins or stops, so the pieces between them touch
 * and read as one strip. From the 10th to the 15th, the 12th gets neither end.
 */
function stripLook({ date, endDate }: CalendarItem, day: string): string {
  return classes(
    'h-5 px-1.5',
    date === day && 'ml-0.5 rounded-l-sm @2xl/area:ml-1.5',
    endDate === day && 'mr-0.5 rounded-r-sm @2xl/area:mr-1.5',
  )
}

/** Above this luminance dark letters have more contrast than white ones. */
const lightFrom = 0.2

/**
 * Needs `#rrggbb`, as two hex digits are read at offsets 1, 3 and 5. `#eab308` has a luminance of
 * about 0.5 and gets dark ink; `#abc` leaves the last slice empty, and the resulting NaN fails the
 * comparison and gives white.
 */
function inkOn(color: string): string {
  const [red, green, blue] = [1, 3, 5].map((at) => (Number.parseInt(color.slice(at, at + 2), 16) / 255) ** 2.2)
  return 0.2126 * red + 0.7152 * green + 0.0722 * blue > lightFrom ? '#161a22' : '#ffffff'
}
