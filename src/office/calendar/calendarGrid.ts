// The office's day in half hours, and what each of them holds.
import { toLowerTrimmed } from '@/core/contact/emails'
import { nazwaLubEmail } from '@/core/people/people'
import type { Absence } from '@/core/records/office'
import { type BlokadaKalendarza, blokadaWTerminie } from '@/core/time/calendarBlocks'
import { takenOn, touch } from '@/core/time/takenTime'
import { minutesToTime, parseTimeToMinutes } from '@/core/time/timeOfDay'
import { findAbsenceOn, type OfficeCalendarEntry } from '@/secretariat/agendas'
import type { ServedAdviser } from '@/secretariat/workQueue'

export const officeDayStartHour = 7
export const officeDayEndHour = 21
export const calendarSlotMinutes = 30

const slotCount = ((officeDayEndHour - officeDayStartHour) * 60) / calendarSlotMinutes

export const calendarSlots: readonly string[] = Array.from({ length: slotCount }, (_, place) =>
  minutesToTime(officeDayStartHour * 60 + place * calendarSlotMinutes),
)

/** The slot in which an entry starts; null for one outside the office's hours or without a time. */
export function slotOf(time: string | null | undefined): string | null {
  const minutes = parseTimeToMinutes(time)
  if (minutes === null) return null
  const start = minutesToTime(minutes - (minutes % calendarSlotMinutes))
  return calendarSlots.includes(start) ? start : null
}

/** Whose calendar can be shown. */
export interface DiaryOwner extends ServedAdviser {
  /** The hours that he keeps free of other people's appointments. */
  blocks?: readonly BlokadaKalendarza[]
  /** The signed-in person. */
  toJa?: boolean
}

export const ownerName = ({ bossName, bossEmail }: DiaryOwner) => nazwaLubEmail({ name: bossName, email: bossEmail })

export interface OfficeDay {
  date: string
  entries: OfficeCalendarEntry[]
  absences: { owner: DiaryOwner; absence: Absence }[]
  /** Everybody shown is away. */
  isClosed: boolean
}

export function officeDays(
  dates: readonly string[],
  entries: readonly OfficeCalendarEntry[],
  owners: readonly DiaryOwner[],
  absences: readonly Absence[],
): OfficeDay[] {
  const byDate = new Map<string, OfficeCalendarEntry[]>(dates.map((date) => [date, []]))
  for (const entry of entries) byDate.get(entry.date)?.push(entry)
  return dates.map((date) => {
    const away = owners.flatMap((owner) => {
      const absence = findAbsenceOn(absences, owner.bossEmail, date)
      return absence ? { owner, absence } : []
    })
    const isClosed = owners.length > 0 && away.length === owners.length
    return { date, entries: byDate.get(date) ?? [], absences: away, isClosed }
  })
}

export interface OfficeSlot {
  time: string
  /** What starts in it. */
  entries: OfficeCalendarEntry[]
  /** What began before and goes on. */
  running: OfficeCalendarEntry[]
  /** Who has time. */
  free: readonly DiaryOwner[]
  /** Whether it can be booked: for somebody who has time, or while nobody is shown. */
  isFree: boolean
}

export function officeSlots({ date, entries, absences }: OfficeDay, owners: readonly DiaryOwner[]): OfficeSlot[] {
  const spans = entries.map((entry) => ({ entry, span: takenOn(date, entry.meeting) }))
  return calendarSlots.map((time) => {
    const start = parseTimeToMinutes(time) ?? 0
    const end = start + calendarSlotMinutes
    const taking = spans.flatMap(({ entry, span }) => (span && touch(span, { start, end }) ? entry : []))
    const hasTime = (owner: DiaryOwner) =>
      !absences.some((away) => away.owner === owner) &&
      !taking.some(({ bossEmail }) => bossEmail === toLowerTrimmed(owner.bossEmail)) &&
      !blokadaWTerminie(owner.blocks, date, time, minutesToTime(end))
    const free = owners.filter(hasTime)
    return {
      time,
      entries: entries.filter((entry) => slotOf(entry.time) === time),
      running: taking.filter((entry) => slotOf(entry.time) !== time),
      free,
      isFree: owners.length === 0 || free.length > 0,
    }
  })
}

/** What is to be done at some time of the day stands in no slot. */
export function entriesWithoutHour({ date, entries }: OfficeDay): OfficeCalendarEntry[] {
  return entries.filter(({ time, meeting }) => !time && !takenOn(date, meeting))
}

/** Some of an adviser's time is only known to be taken: there is nothing to open. */
export function isOnlyReserved({ kind, meeting, bossEmail }: OfficeCalendarEntry, owners: readonly DiaryOwner[]) {
  const isOwn = owners.some((owner) => owner.toJa && toLowerTrimmed(owner.bossEmail) === bossEmail)
  return kind === 'private' && !isOwn && 'hideFromSecretariat' in meeting && !!meeting.hideFromSecretariat
}
