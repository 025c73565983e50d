// How items and days take part in a `MovingArea`.
import { dayItemKey } from '@/core/time/dayItems'
import { formatLongDay } from '@/core/time/formatDates'
import type { LanguageCode } from '@/core/texts/languages'
import type { CalendarItem } from '@/core/records/calendar'
import { pressable } from '@/ui/pressableRow'
import type { CalendarDay } from './calendarDays'

export const moveHintId = 'calendar-move-hint'

export const dropTargetLook =
  'data-target:bg-accent-soft data-target:outline-2 data-target:-outline-offset-2 data-target:outline-accent'

export const movableLook = 'select-none [-webkit-touch-callout:none] data-item:cursor-grab data-lifted:opacity-40'

/** The attributes of a day's column or cell. */
export function dropTarget({ key, date, isToday }: CalendarDay, language: LanguageCode) {
  return {
    'aria-label': formatLongDay(date, language),
    'aria-current': isToday ? ('date' as const) : undefined,
    'data-drop': key,
  }
}

/** Reserved time can be neither pressed nor moved. */
export function movable(item: CalendarItem, onPress: () => void) {
  if (item._rodoBusy) return {}
  return { ...pressable(onPress), 'data-item': dayItemKey(item), 'aria-describedby': moveHintId }
}
