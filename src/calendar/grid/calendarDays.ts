import { type BlokadaKalendarza, blokadyDnia } from '@/core/time/calendarBlocks'
import { holidayOn } from '@/core/time/holidays'
import type { CalendarItem } from '@/core/records/calendar'
import { localDateKey } from '@/core/time/today'
import { workingDays } from '@/core/time/workingDays'
import { type DayItems, itemsByDay } from './calendarItem'

/** One column of a week, or one cell of a month. */
export interface CalendarDay extends DayItems {
  /** `YYYY-MM-DD` */
  key: string
  date: Date
  isToday: boolean
  /** A weekend or a holiday. */
  isOff: boolean
  holiday?: string
  blocks: BlokadaKalendarza[]
}

/** What a column and a cell need beside their day. */
export interface DayHandling {
  colorOf: (item: CalendarItem) => string
  onShowDay: (date: Date) => void
  onOpen: (item: CalendarItem) => void
}

interface Contents {
  items: readonly CalendarItem[]
  blocks: readonly BlokadaKalendarza[] | undefined
  /** Whose holidays show. */
  country: string
  today: string
}

export function calendarDays(dates: readonly Date[], { items, blocks, country, today }: Contents): CalendarDay[] {
  const keys = dates.map((date) => localDateKey(date))

  return itemsByDay(items, keys).map((dayItems, place) => {
    const [key, date] = [keys[place], dates[place]]
    const holiday = holidayOn(key, country)
    const isOff = !!holiday || !workingDays.includes(date.getDay())
    return { ...dayItems, key, date, holiday, isOff, isToday: key === today, blocks: blokadyDnia(blocks, key) }
  })
}
