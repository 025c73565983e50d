// What the calendar widget of the phone's home screen draws, by the device's days.
import { addDaysIso, consecutiveDays, localNoon, mondayOfWeek } from '@/core/time/days'
import type { Stored } from '@/core/database/documents'
import { toLowerTrimmed } from '@/core/contact/emails'
import { formatLongDay } from '@/core/time/formatDates'
import { getPublicHolidays } from '@/core/time/holidays'
import { languageOf } from '@/core/texts/languages'
import type { Appointment, PersonalNote } from '@/core/records/calendar'
import { translate } from '@/core/texts/text'
import { parseTimeToMinutes } from '@/core/time/timeOfDay'
import { localDateKey } from '@/core/time/today'

/** A general calendar entry or a lead's meeting. */
export interface WidgetItem extends Appointment {
  isGlobalEvent?: boolean
  title?: string
  leadName?: string
}

interface Sources {
  /** The day plan, in its order. */
  todayItems: readonly WidgetItem[]
  meetings: readonly WidgetItem[]
  notes: readonly Stored<PersonalNote>[]
  email: string
  language: string
}

const daysEachWay = 91
const hourWithoutTime = 9
const previewItems = 4
const previewLength = 120
const colors = { entry: '#0f766e', meeting: '#4338ca', holiday: '#dc2626' }

export function widgetFeed({ todayItems, meetings, notes, email, language }: Sources, now = new Date()) {
  const today = localDateKey(now)
  const openByDay = new Map<string | undefined, WidgetItem[]>()
  for (const item of meetings)
    if (!item.completed) openByDay.set(item.date, [...(openByDay.get(item.date) ?? []), item])

  return {
    today,
    agenda: todayItems.map((item) => ({ time: item.time ?? '', title: titleOf(item) })),
    week: consecutiveDays(mondayOfWeek(today), 7).filter((day) => openByDay.has(day)),
    days: daysAround(today, language, (day) => openByDay.get(day) ?? []),
    pinnedNote: pinnedNoteOf(notes, email),
  }
}

function daysAround(today: string, language: string, itemsOn: (day: string) => WidgetItem[]) {
  const { code } = languageOf(language)
  const year = localNoon(today).getFullYear()
  const holidays = [-1, 0, 1].flatMap((step) => getPublicHolidays(code, year + step))

  const days = consecutiveDays(addDaysIso(today, -daysEachWay), 2 * daysEachWay + 1).map((day) => {
    const holiday = holidays.find(({ date }) => date === day)
    const first = holiday ? [{ start: 0, end: 0, title: holiday.name, color: colors.holiday, isHoliday: true }] : []
    const label = formatLongDay(localNoon(day), language)
    return [day, { label, events: [...first, ...itemsOn(day).map(eventOf)] }] as const
  })
  return Object.fromEntries(days)
}

function hoursOf(time: string | undefined): number | null {
  const minutes = parseTimeToMinutes(time)
  return minutes === null ? null : minutes / 60
}

function eventOf(item: WidgetItem) {
  const start = hoursOf(item.time) ?? hourWithoutTime
  const end = hoursOf(item.endTime) ?? start
  const color = item.color || (item.isGlobalEvent ? colors.entry : colors.meeting)
  return { start, end: end > start ? end : start + 1, title: titleOf(item), color }
}

function titleOf({ isGlobalEvent, notes, title, topic, leadName }: WidgetItem): string {
  const own = isGlobalEvent
    ? notes?.trim() || title || (topic === translate('meetingType.task') ? '' : topic)
    : [topic, leadName].filter(Boolean).join(' — ') || title || notes
  return own || translate('quickCapture.event')
}

function pinnedNoteOf(notes: Sources['notes'], email: string) {
  const note = notes.find(({ isPinned, user }) => isPinned && toLowerTrimmed(user) === toLowerTrimmed(email))
  if (!note) return null
  const lines = (note.items ?? [])
    .slice(0, previewItems)
    .map((item) => `${item.completed ? '✓' : '○'} ${item.text ?? ''}`)
  return {
    id: note.id,
    title: note.title || translate('quickCapture.defaultNoteTitle'),
    preview: note.isChecklist ? lines.join('\n') : (note.content ?? '').slice(0, previewLength),
  }
}
