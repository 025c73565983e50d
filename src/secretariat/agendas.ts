// Whether somebody has time: his day, the days of several people, free hours and absences.
import { toLowerTrimmed } from '@/core/emails'
import type { GlobalEvent, TeamOccupancy } from '@/core/records/calendar'
import type { Lead, LeadMeeting } from '@/core/records/lead'
import type { Absence } from '@/core/records/office'
import { currentLanguage, translate } from '@/core/text'
import { addDaysIso, daysBetweenIso, dniZakresu, weekdayOfIso } from '@/core/time/days'
import { weekdayName } from '@/core/time/formatDates'
import type { Moment } from '@/core/time/readTimes'
import { parseTimeToMinutes } from '@/core/time/timeOfDay'
import { addLocalDays, localDateKey, warsawDateInDays, warsawToday } from '@/core/time/today'
import { workingDays } from '@/core/time/workingDays'
import { byDateAndTime } from './workQueue'

type CalendarEntry = GlobalEvent & { id: string }

interface Entry {
  kind: 'client' | 'private'
  date: string
  time: string
  topic: string
  label: string
  confirmed: boolean
  leadId: string | null
  leadName: string
  leadPhone: string
  /** The meeting or the entry that it was made of. */
  meeting: LeadMeeting | CalendarEntry
}

export interface DayAgendaEntry extends Entry {
  meetingId: string
}

export interface OfficeCalendarEntry extends Entry {
  id: string
  notes: string
  /** In whose calendar it stands. */
  bossEmail: string
}

/** The time that clients take whom the viewer may not know of, as nameless entries of the calendar. */
export function reservedTime(
  occupancy: readonly (TeamOccupancy & { id: string })[],
  leads: readonly Lead[],
): (CalendarEntry & { _rodoBusy: true })[] {
  const known = new Set(leads.map(({ id }) => id))
  return occupancy
    .filter(({ id }) => !known.has(id))
    .flatMap(({ id, agentEmail, terminy = [] }) =>
      terminy.map((term, index) => ({
        id: `zajete_${id}_${index}`,
        date: term.date ?? '',
        time: term.time,
        endTime: term.endTime,
        user: toLowerTrimmed(term.user || agentEmail),
        hideFromSecretariat: true,
        _rodoBusy: true,
      })),
    )
}

/** A conference of three days takes all of them. */
function daysOf(date: string, endDate = ''): string[] {
  return endDate > date ? dniZakresu(date, endDate) : [date]
}

function collect(
  leads: readonly Lead[],
  globalEvents: readonly CalendarEntry[],
  isWanted: (owner: string, date: string) => boolean,
  labelOf: (entry: CalendarEntry) => string,
): OfficeCalendarEntry[] {
  const entries: OfficeCalendarEntry[] = []
  for (const lead of leads) {
    if (lead.deleted) continue
    for (const meeting of lead.meetings ?? []) {
      const owner = toLowerTrimmed(meeting.user || lead.agentEmail)
      if (meeting.completed || !meeting.date || !isWanted(owner, meeting.date)) continue
      entries.push({
        kind: 'client',
        id: meeting.id,
        date: meeting.date,
        time: meeting.time ?? '',
        topic: meeting.topic || 'Kontakt',
        label: lead.name || '—',
        notes: meeting.notes ?? '',
        confirmed: !!meeting.confirmed,
        bossEmail: owner,
        leadId: lead.id,
        leadName: lead.name ?? '',
        leadPhone: lead.phone ?? '',
        meeting,
      })
    }
  }
  for (const entry of globalEvents) {
    const owner = toLowerTrimmed(entry.user)
    if (entry.completed || !entry.date) continue
    for (const date of daysOf(entry.date, entry.endDate)) {
      if (!isWanted(owner, date)) continue
      entries.push({
        kind: 'private',
        id: entry.id,
        date,
        time: entry.time ?? '',
        topic: entry.topic || 'Zadanie własne',
        label: labelOf(entry),
        notes: entry.notes ?? '',
        confirmed: false,
        bossEmail: owner,
        leadId: null,
        leadName: '',
        leadPhone: '',
        meeting: entry,
      })
    }
  }
  return entries.toSorted(byDateAndTime)
}

const privateLabel = () => translate('sek.secretariatService.zadaniePrywatne')

/** An entry of his own shows no more than that he is busy. */
export function personDayAgenda(
  leads: readonly Lead[],
  globalEvents: readonly CalendarEntry[],
  ownerEmail: string | null | undefined,
  day: string | null | undefined,
): DayAgendaEntry[] {
  const person = toLowerTrimmed(ownerEmail)
  if (!person || !day) return []
  const entries = collect(leads, globalEvents, (owner, date) => owner === person && date === day, privateLabel)
  return entries.map((entry) => ({ ...entry, meetingId: entry.id }))
}

export function collectOfficeCalendarEntries(
  leads: readonly Lead[],
  globalEvents: readonly CalendarEntry[],
  ownerEmails: readonly string[],
  from: string | null | undefined,
  to: string | null | undefined,
): OfficeCalendarEntry[] {
  const owners = new Set(ownerEmails.map(toLowerTrimmed).filter(Boolean))
  if (owners.size === 0 || !from || !to) return []
  const isWanted = (owner: string, date: string) => date >= from && date <= to && owners.has(owner)
  return collect(leads, globalEvents, isWanted, ({ topic }) => topic || privateLabel())
}

const slotHours = [9, 10, 11, 12, 13, 14, 15, 16]
const mostSlots = 12
const usualMinutes = 60

export interface FreeSlot {
  date: string
  time: string
}

interface SlotSearch {
  leads: readonly Lead[]
  globalEvents: readonly CalendarEntry[]
  ownerEmail: string | null | undefined
  absences?: readonly Absence[]
  days?: number
}

/** Full hours of the coming working days that no meeting touches. */
export function findFreeSlots(
  { leads, globalEvents, ownerEmail, absences = [], days = 10 }: SlotSearch,
  now: Moment = Date.now(),
): FreeSlot[] {
  const person = toLowerTrimmed(ownerEmail)
  if (!person) return []
  const meetings = leads.flatMap((lead) => (lead.meetings ?? []).filter(({ completed }) => !completed))
  const taken = new Map<string, [start: number, end: number][]>()
  for (const { user, date, time, endTime } of [...meetings, ...globalEvents]) {
    const start = parseTimeToMinutes(time)
    if (!date || start === null || toLowerTrimmed(user) !== person) continue
    const end = parseTimeToMinutes(endTime)
    const spans = taken.get(date) ?? []
    spans.push([start, end !== null && end > start ? end : start + usualMinutes])
    taken.set(date, spans)
  }

  const slots: FreeSlot[] = []
  for (let ahead = 1; ahead <= days; ahead++) {
    const day = addLocalDays(now, ahead)
    const date = localDateKey(day)
    if (!workingDays.includes(day.getDay()) || findAbsenceOn(absences, person, date)) continue
    for (const hour of slotHours) {
      const start = hour * 60
      const isTaken = taken.get(date)?.some(([from, to]) => from < start + usualMinutes && to > start)
      if (!isTaken) slots.push({ date, time: `${String(hour).padStart(2, '0')}:00` })
      if (slots.length === mostSlots) return slots
    }
  }
  return slots
}

function absencesOf(absences: readonly Absence[], email: string | null | undefined): Absence[] {
  const person = toLowerTrimmed(email)
  return person ? absences.filter(({ userEmail }) => toLowerTrimmed(userEmail) === person) : []
}

/** The absence that covers the day, by default today. */
export function findAbsenceOn(
  absences: readonly Absence[] = [],
  email: string | null | undefined = '',
  date: string = warsawToday(),
): Absence | null {
  return absencesOf(absences, email).find(({ from, to }) => from <= date && date <= to) ?? null
}

/** The next one that begins after today. */
export function findUpcomingAbsence(
  absences: readonly Absence[],
  email: string | null | undefined,
  days = 7,
  now: Moment = Date.now(),
): Absence | null {
  const [today, last] = [warsawToday(now), warsawDateInDays(days, now)]
  const coming = absencesOf(absences, email).filter(({ from }) => from > today && from <= last)
  return coming.toSorted((a, b) => (a.from < b.from ? -1 : 1))[0] ?? null
}

const onWeekdayInPolish = [
  'w niedzielę',
  'w poniedziałek',
  'we wtorek',
  'w środę',
  'w czwartek',
  'w piątek',
  'w sobotę',
]

/** "wraca jutro", "wraca w środę" or "wraca 2026-03-11". */
export function absenceReturnNote(absence: Pick<Absence, 'to'> | null | undefined, now: Moment = Date.now()): string {
  const returnDay = addDaysIso(absence?.to, 1)
  const days = daysBetweenIso(returnDay, warsawToday(now))
  if (days === null) return ''
  if (days <= 1) return translate('sek.urlop.wracaJutro')
  const weekday = weekdayOfIso(returnDay) ?? 0
  const inWords = currentLanguage() === 'pl' ? onWeekdayInPolish[weekday] : weekdayName(weekday)
  return translate('sek.urlop.wracaDnia', { kiedy: days <= 7 ? inWords : returnDay })
}
