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
import type { Absence } from '@/core/records/office'
import type { Rozmowa1na1 } from '@/core/records/team'
import type { UserProfile } from '@/core/records/user'
import type { Stored } from '@/core/database/documents'
import { type TextValues, translateInto } from '@/core/texts/text'
import { localDateKey } from '@/core/time/today'
import { type CalendarSources, getAllMeetings } from '@/leads/meetings/getAllMeetings'
import { takenTerms } from '@/leads/meetings/takenTerms'
import { useText } from '@/ui/useText'
import { dayPlanOf, withVoiceTasks } from './dayPlan'

type Sources = Omit<CalendarSources, 'user' | 't'> &
  NonNullable<CalendarSources['user']> & {
    absences: Absence[]
    plannedTalks?: readonly Rozmowa1na1[]
    crmUsers: readonly Stored<UserProfile>[]
    voiceTasks: CalendarItem[]
    now: Date
  }

/** The merged list walks every lead, so it is memoised by hand on exactly what it is made of. */
export function useDerivedCalendar(sources: Sources) {
  const { uid, email, orgId, actingAs, widziCaleBiuro, viewAllCalendars, isActuallyAdminMode, selectedAgentFilter } =
    sources
  const {
    leads,
    currentLeads,
    maskLead,
    globalEvents,
    zajetoscZespolu,
    crmUsers,
    absences,
    plannedTalks,
    voiceTasks,
    now,
  } = sources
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
    () => getAllMeetings({ ...viewpoint, leads, currentLeads, maskLead, globalEvents, zajetoscZespolu, crmUsers }),
    [viewpoint, leads, currentLeads, maskLead, globalEvents, zajetoscZespolu, crmUsers],
  )
  const getBriefingData = useMemo(() => dayPlanOf(items, now), [items, now])

  const takenTime = useMemo(() => {
    const people = [...crmUsers, { id: uid, email }]
    return takenTerms({ leads, globalEvents, zajetoscZespolu, absences, plannedTalks, people })
  }, [leads, globalEvents, zajetoscZespolu, absences, plannedTalks, crmUsers, uid, email])

  return {
    /** What takes people's time, whoever's calendar is on screen. */
    takenTime,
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
