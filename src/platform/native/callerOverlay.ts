// What the phone shows over its call screen when a client rings.
import { isContact } from '@/core/leads/leadHistory'
import { phoneKeys } from '@/core/contact/phoneNumbers'
import { dzisIso } from '@/core/time/today'
import { isNativeApp } from '../device'
import { isSyncedToPhone, type PhoneLead } from './phoneBook'
import { removePreference, writePreference } from './preferences'
import { askPlugin, shellPlugin } from './shell'

export interface CallerOverlayRecord {
  name: string
  status: string
  nextMeeting: string
  lastNote: string
  leadId: string
}

interface OverlayPlugin {
  requestOverlay(): Promise<void>
  requestRole(): Promise<void>
}

const CALLER_DATA_KEY = 'crm_caller_data'
/**
 * Shorter keys are left out: '123456' has six digits and gets no entry.
 */
const SHORTEST_NUMBER = 7
const NOTE_LENGTH = 160

const overlay = () => shellPlugin<OverlayPlugin>('CallOverlay')

/**
 * A lead without a name shows its number instead. Line breaks in the note become single spaces
 * before the cut, so they use up none of its 160 characters.
 */
export function buildCallerRecord(lead: PhoneLead, now = new Date()): CallerOverlayRecord {
  return {
    name: lead.name || lead.phone || '',
    status: lead.status ?? '',
    nextMeeting: nextMeetingText(lead, dzisIso(now)),
    lastNote: lastNote(lead).replace(/\s+/g, ' ').slice(0, NOTE_LENGTH),
    leadId: lead.id,
  }
}

/** The next open meeting; when all are overdue, the oldest. */
function nextMeetingText({ meetings }: PhoneLead, today: string): string {
  // Undated and completed meetings drop out. The dates are year first, so sorting them as text
  // puts the oldest at the front.
  const open = (meetings ?? [])
    .flatMap((meeting) => (meeting?.date && !meeting.completed ? { ...meeting, date: meeting.date } : []))
    .sort((a, b) => a.date.localeCompare(b.date))
  // With open meetings on 2026-02-01 and 2026-03-09, 2026-03-01 gives the one in March. On
  // 2026-04-01 nothing is left ahead, so the first of the list, 2026-02-01, is taken.
  const meeting = open.find(({ date }) => date >= today) ?? open[0]
  if (!meeting) return ''
  const when = meeting.time ? `${meeting.date} ${meeting.time}` : meeting.date
  return meeting.topic ? `${when} · ${meeting.topic}`.trim() : when
}

/** The list's copy of a lead has no history, only its last entry. */
function lastNote({ stickyNote, history, lastHistoryEntry }: PhoneLead): string {
  // The search runs from the end, so the single entry of the list's copy, put first, counts only
  // when the history has no fitting one.
  const entries = [lastHistoryEntry, ...(history ?? [])]
  const note = entries.findLast((entry) => entry?.content && isContact(entry))
  // A sticky note of nothing but blanks counts as none.
  return stickyNote?.trim() || note?.content || ''
}

/**
 * Writes the whole set under one key, so leads that are no longer synced vanish with the next
 * write. Where two leads share a number, the later one in the list wins.
 */
export async function writeCallerOverlayData(leads: readonly PhoneLead[]): Promise<void> {
  if (!isNativeApp()) return
  const callers: Record<string, CallerOverlayRecord> = {}
  for (const lead of leads.filter(isSyncedToPhone)) {
    for (const key of phoneKeys(lead.phone)) if (key.length >= SHORTEST_NUMBER) callers[key] = buildCallerRecord(lead)
  }
  await writePreference(CALLER_DATA_KEY, JSON.stringify(callers))
}

export function clearCallerOverlayData(): Promise<void> {
  return removePreference(CALLER_DATA_KEY)
}

export function requestOverlayPermission(): Promise<void> {
  return askPlugin(overlay(), (plugin) => plugin.requestOverlay())
}

export function requestCallScreeningRole(): Promise<void> {
  return askPlugin(overlay(), (plugin) => plugin.requestRole())
}

/**
 * One after the other: the role is asked for once the overlay request has settled.
 */
export async function requestCallerOverlay(): Promise<void> {
  await requestOverlayPermission()
  await requestCallScreeningRole()
}
