import { type ReactNode, type SyntheticEvent, useEffect, useRef } from 'react'
import { dayItemKey } from '@/core/time/dayItems'
import { addDaysIso, localNoon } from '@/core/time/days'
import { formatLongDay } from '@/core/time/formatDates'
import type { CalendarItem } from '@/core/records/calendar'
import { isFocusFree } from '@/ui/keptFocus'
import { useCardDrag } from '@/ui/useCardDrag'
import { useText } from '@/ui/useText'
import type { CalendarDay } from './calendarDays'
import { moveHintId } from './movable'

interface Props {
  days: readonly CalendarDay[]
  /** An invitation is its owner's to move. */
  mayMove: (item: CalendarItem) => boolean
  onMove: (item: CalendarItem, day: string) => unknown
  /** The keyboard has taken an item to a day that is not shown. */
  onLeaveRange: (date: Date) => void
  children: ReactNode
}

const arrowDays: Record<string, number> = { ArrowLeft: -1, ArrowRight: 1, ArrowUp: -7, ArrowDown: 7 }

/**
 * Lets the items inside be moved to another day. It listens for all of them and marks them itself, so that no step of
 * the pointer draws a week of cards anew.
 */
export function MovingArea({ days, mayMove, onMove, onLeaveRange, children }: Props) {
  const { t, language } = useText()
  const area = useRef<HTMLDivElement>(null)
  const awaitedCard = useRef('')
  const { drag, onPointerDown, onKeyDown, onBlur } = useCardDrag<CalendarItem>({
    placeOf: (item) => item.date,
    placeBeside: (day, arrow) => addDaysIso(day, arrowDays[arrow]),
    onDrop(item, day) {
      awaitedCard.current = `[data-drop="${day}"] ${selectorOf(item)}`
      if (!days.some(({ key }) => key === day)) onLeaveRange(localNoon(day))
      void onMove(item, day)
    },
  })
  const lifted = drag && selectorOf(drag.card)
  const target = drag?.over && `[data-drop="${drag.over}"]`

  useEffect(() => mark(area.current, lifted, 'data-lifted'), [lifted])
  useEffect(() => mark(area.current, target, 'data-target'), [target])

  // A moved card is drawn anew in its day, and the focus follows it there unless it has gone elsewhere meanwhile.
  useEffect(() => {
    const card = awaitedCard.current && area.current?.querySelector<HTMLElement>(awaitedCard.current)
    if (!card) return
    awaitedCard.current = ''
    if (isFocusFree()) card.focus()
  })

  function itemAt(event: SyntheticEvent): CalendarItem | undefined {
    const element = event.target as HTMLElement
    const key = element.closest('button') ? null : element.closest<HTMLElement>('[data-item]')?.dataset.item
    const item = key && days.flatMap(({ singles }) => singles).find((single) => dayItemKey(single) === key)
    return item && mayMove(item) ? item : undefined
  }

  return (
    <div
      ref={area}
      role="presentation"
      className="flex flex-1 flex-col"
      onBlur={onBlur}
      onPointerDown={(event) => {
        const item = itemAt(event)
        if (item) onPointerDown(item, event)
      }}
      onKeyDownCapture={(event) => {
        const item = itemAt(event)
        if (!item || !onKeyDown(item, event)) return
        event.preventDefault()
        event.stopPropagation()
      }}
    >
      {children}
      <p id={moveHintId} hidden>
        {t('calendar.keyboardHint')}
      </p>
      <div
        aria-live="polite"
        className="pointer-events-none fixed bottom-8 left-1/2 z-popover h-fit w-max max-w-64 -translate-x-1/2"
        style={drag?.at && { left: drag.at.x, top: drag.at.y - 64 }}
      >
        {drag && (
          <p className="rounded-md border bg-raised px-3 py-1.5 text-sm shadow-open">
            <strong className="block truncate font-semibold">{`${drag.card.time ?? ''} ${drag.card.leadName}`}</strong>
            {drag.over && t('calendar.moveTo', { day: formatLongDay(localNoon(drag.over), language) })}
          </p>
        )}
      </div>
    </div>
  )
}

function selectorOf(item: CalendarItem): string {
  return `[data-item="${CSS.escape(dayItemKey(item))}"]`
}

/** Gives the function that takes the mark off again. */
function mark(area: Element | null, selector: string | null | undefined, attribute: string) {
  const element = selector ? area?.querySelector(selector) : null
  element?.setAttribute(attribute, '')
  return () => element?.removeAttribute(attribute)
}
