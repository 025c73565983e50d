import { useMemo } from 'react'
import {
  addDaysIso,
  calendarAddMonths,
  consecutiveDays,
  localNoon,
  mondayOfWeek,
  monthGridDays,
} from '@/core/time/days'
import type { CalendarItem, CalendarMode } from '@/core/records/calendar'
import { type TextValues, translateInto } from '@/core/text'
import { localDateKey } from '@/core/time/today'
import { type CalendarSources, getAllMeetings } from '@/leads/meetings/getAllMeetings'
import { useText } from '@/ui/useText'
import { dayPlanOf, withVoiceTasks } from './dayPlan'

type Sources = Omit<CalendarSources, 'user' | 't'> &
  NonNullable<CalendarSources['user']> & { voiceTasks: CalendarItem[]; now: Date }

/** The merged list walks every lead, so it is memoised by hand on exactly what it is made of. */
export function useDerivedCalendar(sources: Sources) {
  const { uid, email, orgId, actingAs, widziCaleBiuro, viewAllCalendars, isActuallyAdminMode, selectedAgentFilter } =
    sources
  const { leads, currentLeads, maskLead, globalEvents, zajetoscZespolu, voiceTasks, now } = sources
  const { language } = useText()

  const viewpoint = useMemo(
    () => ({
      user: { uid, email, orgId },
      actingAs,
      widziCaleBiuro,
      viewAllCalendars,
      isActuallyAdminMode,
      selectedAgentFilter,
      t: (key: string, values?: TextValues) => translateInto(language, key, values),
    }),
    [uid, email, orgId, actingAs, widziCaleBiuro, viewAllCalendars, isActuallyAdminMode, selectedAgentFilter, language],
  )
  const items = useMemo(
    () => getAllMeetings({ ...viewpoint, leads, currentLeads, maskLead, globalEvents, zajetoscZespolu }),
    [viewpoint, leads, currentLeads, maskLead, globalEvents, zajetoscZespolu],
  )
  const getBriefingData = useMemo(() => dayPlanOf(items, now), [items, now])

  return {
    /** Meetings, general entries and reserved time in one list, the earliest first. */
    getAllMeetings: items,
    getBriefingData,
    /** The day plan with the tasks that were ordered by voice. */
    taskPlan: useMemo(() => withVoiceTasks(getBriefingData, voiceTasks, now), [getBriefingData, voiceTasks, now]),
  }
}

/** The days that the calendar shows: one, a week from Monday, or the six weeks around a month. */
export function calendarRange(date: Date, mode: CalendarMode): Date[] {
  const day = localDateKey(date)
  if (mode === 'day') return [localNoon(day)]
  return (mode === 'week' ? consecutiveDays(mondayOfWeek(day), 7) : monthGridDays(day)).map(localNoon)
}

export function movedDate(date: Date, mode: CalendarMode, steps: number): Date {
  const day = localDateKey(date)
  if (mode === 'month') return localNoon(calendarAddMonths(day, steps))
  return localNoon(addDaysIso(day, mode === 'week' ? 7 * steps : steps))
}
