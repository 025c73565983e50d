// How items and days take part in a `MovingArea`.
import type { CalendarItem } from '@/core/records/calendar'
import { pressableRow } from '@/ui/pressableRow'
import { itemKey } from './calendarItem'

export const moveHintId = 'calendar-move-hint'

export const dropTargetLook =
  'data-target:bg-accent-soft data-target:outline-2 data-target:-outline-offset-2 data-target:outline-accent'

export const movableLook = 'select-none [-webkit-touch-callout:none] data-item:cursor-grab data-lifted:opacity-40'

/** Reserved time can be neither pressed nor moved. */
export function movable(item: CalendarItem, onPress: () => void) {
  if (item._rodoBusy) return {}
  return { ...pressableRow(onPress), 'data-item': itemKey(item), 'aria-describedby': moveHintId }
}
