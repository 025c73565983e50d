import { wasBriefedToday } from '@/calendar/day/briefingDay'
import type { CalendarMode } from '@/core/records/calendar'
import { useValues } from './useValues'

export function useCalendarState() {
  return useValues(() => ({
    currentDate: new Date(),
    calendarMode: 'week' as CalendarMode,
    viewAllCalendars: false,
    briefingDismissed: wasBriefedToday(),
  }))
}
