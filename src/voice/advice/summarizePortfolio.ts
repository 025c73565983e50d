import { msPerDay } from '@/core/time/days'
import { dataPl } from '@/core/time/formatDates'
import { daysSinceStatusChange, newestEntryTime, toHistoryArray } from '@/core/leads/leadHistory'
import { hasUpcomingMeeting } from '@/core/leads/leadMeetings'
import { isSampleLead, statusSprzedana } from '@/core/leads/leadVocabulary'
import type { HistoryEntry, Lead } from '@/core/records/lead'
import { lastSale } from '@/core/policies/sales'
import { type HealthBand, healthBand, type LeadHealth, leadHealthScore } from './leadHealthScore'

export interface PortfolioEntry extends LeadHealth {
  lead: Lead
  hasUpcoming: boolean
  /** Days in the present status; null when it never changed. */
  stuckDays: number | null
}

interface Priority extends PortfolioEntry {
  priority: number
  displayDays: number
}

export type PortfolioSummary = ReturnType<typeof summarizePortfolio>

// Imported leads bring statuses of their own.
const signedStatuses = ['Podpisany', 'signed']
const closedStatuses = [
  ...signedStatuses,
  statusSprzedana,
  'Niezainteresowany',
  'Nie zainteresowany',
  'Archiwum',
  'lost',
]

const routineOpenings = [
  'zaktualizowano dane',
  'przypisano do',
  'zarchiwizowano',
  'dodano dokument',
  'usunięto dokument',
  'w panelu klienta',
]

/** The open leads by warmth, those that need attention, and the seven to work on today. */
export function summarizePortfolio(all: readonly Lead[], now = new Date()) {
  const leads = all.filter((lead) => !isSampleLead(lead))
  const entries = leads.filter(({ status = '' }) => !closedStatuses.includes(status)).map((lead) => entryOf(lead, now))
  const inBand = (band: HealthBand) => entries.filter(({ score }) => healthBand(score) === band)
  const scoreSum = entries.reduce((sum, { score }) => sum + score, 0)

  const hotWithoutStep = inBand('hot').filter(({ hasUpcoming }) => !hasUpcoming)
  const silent = entries.filter(({ daysSinceLast }) => daysSinceLast > 14)
  const stuck = entries.filter(isStuck)
  const candidates = entries.filter(({ score }) => score >= 3).map(withPriority)

  return {
    total: entries.length,
    hotCount: inBand('hot').length,
    warmCount: inBand('warm').length,
    coldCount: inBand('cold').length,
    avgScore: entries.length > 0 ? Math.round((scoreSum / entries.length) * 10) / 10 : 0,
    signedLastWeek: leads.filter((lead) => isSignedLastWeek(lead, now)).length,
    hotNoStep: highest(hotWithoutStep, 5, ({ score }) => score),
    noContact: highest(silent, 8, ({ daysSinceLast }) => daysSinceLast),
    stuck: highest(stuck, 5, ({ stuckDays }) => stuckDays ?? 0),
    untouched: entries.filter(({ totalContacts }) => totalContacts === 0).slice(0, 5),
    priorities: highest(candidates, 7, ({ priority }) => priority),
    hasAlerts: hotWithoutStep.length + silent.length + stuck.length > 0,
  }
}

function entryOf(lead: Lead, now: Date): PortfolioEntry {
  return {
    lead,
    ...leadHealthScore(lead, now),
    hasUpcoming: hasUpcomingMeeting(lead, now),
    stuckDays: daysSinceStatusChange(lead, now),
  }
}

function isStuck({ stuckDays }: PortfolioEntry): boolean {
  return (stuckDays ?? 0) > 30
}

function withPriority(entry: PortfolioEntry): Priority {
  const isUntouched = entry.totalContacts === 0
  const displayDays = isUntouched ? 0 : entry.daysSinceLast
  const priority =
    entry.score * 12 +
    (entry.hasUpcoming ? 0 : 8) +
    (displayDays > 7 ? displayDays * 0.3 : 0) +
    (displayDays > 21 ? 15 : 0) +
    (isStuck(entry) ? 10 : 0) -
    (isUntouched ? 5 : 0)
  return { ...entry, priority, displayDays }
}

function isSignedLastWeek(lead: Lead, now: Date): boolean {
  const isRecent = (time: number | null) => time !== null && now.getTime() - time < 7 * msPerDay
  if (lead.status === statusSprzedana) return isRecent(lastSale(lead)?.time ?? null)
  return signedStatuses.includes(lead.status ?? '') && isRecent(newestEntryTime(toHistoryArray(lead.history)))
}

function highest<Item>(items: readonly Item[], limit: number, valueOf: (item: Item) => number): Item[] {
  return items.toSorted((a, b) => valueOf(b) - valueOf(a)).slice(0, limit)
}

/** Whether an entry tells something about the client: long enough, and none of the system's own remarks. */
export function isTellingEntry({ content, deleted }: HistoryEntry, longerThan: number, routine: string[]): boolean {
  const text = content?.toLowerCase() ?? ''
  return !deleted && text.length > longerThan && !routine.some((opening) => text.startsWith(opening))
}

export function datedNote({ date, content }: HistoryEntry): string {
  return `[${dataPl(date)}] ${content.trim()}`
}

/** The newest notes first, one to a line. */
export function recentNotesDigest(lead: Pick<Lead, 'history'>, limit = 5): string {
  const notes = toHistoryArray(lead.history).filter((entry) => isTellingEntry(entry, 10, routineOpenings))
  return highest(notes, limit, ({ date }) => Date.parse(date) || 0)
    .map(datedNote)
    .join('\n')
}
