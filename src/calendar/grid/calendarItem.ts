// What kind of thing a calendar item is, on which days it stands, and in which colour.
import { toLowerTrimmed } from '@/core/contact/emails'
import { getAgentColor } from '@/core/people/people'
import type { CalendarItem } from '@/core/records/calendar'
import type { UserProfile } from '@/core/records/user'

type ItemKind = 'business' | 'own' | 'meeting'
type ColoredAgent = Pick<UserProfile, 'email' | 'color'>

const plainColor = '#3b82f6'
const kindColors = { business: '#1e3a8a', own: '#f97316' }
const wordColors = [
  [/umowa|podpis/i, '#15803d'],
  [/mail/i, '#a855f7'],
  [/spotkanie|wizyta/i, '#eab308'],
] as const

export function isOwnEntry(item: CalendarItem): boolean {
  return !!item.isGlobalEvent || item.leadName === 'Zadanie własne'
}

export function itemKind(item: CalendarItem): ItemKind {
  if (item.rodzaj === 'sluzbowe') return 'business'
  return isOwnEntry(item) ? 'own' : 'meeting'
}

/** With `agents`, where several people's items stand side by side, the owner's colour comes first. */
export function calendarItemColor(item: CalendarItem, agents?: readonly ColoredAgent[]): string {
  const chosen = (agents && ownerColor(toLowerTrimmed(item.user), agents)) || item.color
  if (chosen) return chosen
  const kind = itemKind(item)
  if (kind !== 'meeting') return kindColors[kind]
  const words = `${item.topic ?? ''} ${item.notes ?? ''}`
  return wordColors.find(([pattern]) => pattern.test(words))?.[1] ?? plainColor
}

function ownerColor(owner: string, agents: readonly ColoredAgent[]): string | undefined {
  if (!owner) return undefined
  const hashed = getAgentColor(owner)
  const chosen = agents.find(({ email }) => toLowerTrimmed(email) === owner)?.color
  return chosen || (hashed === plainColor ? undefined : hashed)
}

export interface DayItems {
  /** Entries over several days that cover this one. */
  spans: CalendarItem[]
  /** The earliest first; one without a time before all. */
  singles: CalendarItem[]
}

/** One entry for each of the consecutive `days`. */
export function itemsByDay(items: readonly CalendarItem[], days: readonly string[]): DayItems[] {
  const found = new Map(days.map((day) => [day, { spans: [], singles: [] } as DayItems]))
  for (const item of items) {
    const { date = '', endDate = '' } = item
    if (date && endDate > date) {
      for (const [day, { spans }] of found) if (date <= day && day <= endDate) spans.push(item)
    } else {
      found.get(date)?.singles.push(item)
    }
  }
  return [...found.values()].map(({ spans, singles }) => ({ spans, singles: singles.toSorted(byTime) }))
}

function byTime(a: CalendarItem, b: CalendarItem): number {
  const [first, second] = [a.time || '00:00', b.time || '00:00']
  return Number(first > second) - Number(first < second)
}
