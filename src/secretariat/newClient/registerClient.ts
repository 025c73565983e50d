// An assistant registers whoever phoned the office as a client of the adviser who will serve him.
import { toLowerTrimmed } from '@/core/contact/emails'
import { newId } from '@/core/database/ids'
import { initialEntryId, makeHistoryEntry } from '@/core/leads/leadHistory'
import { meetingReminderMinutes } from '@/core/leads/leadMeetings'
import { leadsCollection } from '@/core/database/paths'
import type { LeadFields, LeadMeeting } from '@/core/records/lead'
import type { Delegation } from '@/core/records/secretariat'
import { translate } from '@/core/texts/text'
import { nowIso } from '@/core/time/today'
import { UserError } from '@/core/texts/userError'
import { defaultStartTime } from '@/leads/meetings/calendarEntries'
import { addDocument, type Database } from '@/platform/database'
import { refuseWhatIsOver } from '../requests'

export interface NewClientData {
  name: string
  phone?: string
  email?: string
  companyName?: string
  /** What he called about. */
  note?: string
  source?: string
}

export interface FirstContact {
  date: string
  time?: string
  topic?: string
  notes?: string
}

export interface ClientToRegister {
  boss: Partial<Pick<Delegation, 'bossUid' | 'bossEmail' | 'bossName'>>
  orgId: string | null | undefined
  actorEmail: string
  data: NewClientData
  firstContact?: FirstContact | null
  /** Under which he is to be stored. */
  id?: string
}

/** Gives the new client's id. */
export async function registerClientForBoss(db: Database, registered: ClientToRegister): Promise<string> {
  const { boss, orgId, actorEmail, data, firstContact } = registered
  const name = data.name.trim()
  if (!name) throw new UserError(translate('sek.secretariatService.podajNazweKlienta'))
  if (!boss.bossEmail || !boss.bossUid) {
    throw new UserError(translate('sek.secretariatService.nieWiadomoDlaKogoZakladamyKlienta'))
  }
  if (firstContact?.date) refuseWhatIsOver(firstContact)
  const agentEmail = toLowerTrimmed(boss.bossEmail)
  const message = (data.note ?? '').trim()
  const lead: LeadFields = {
    name,
    phone: (data.phone ?? '').trim(),
    email: (data.email ?? '').trim(),
    companyName: (data.companyName ?? '').trim(),
    message,
    status: 'Nowy',
    source: data.source || 'Sekretariat',
    orgId: orgId ?? '',
    agentEmail,
    agentUid: boss.bossUid,
    createdAt: nowIso(),
    createdBy: actorEmail,
    deleted: false,
    isSystemHidden: false,
    meetings: firstContact?.date ? [firstMeeting(firstContact, agentEmail, actorEmail)] : [],
    documents: [],
    history: [{ ...makeHistoryEntry('system', entryText(registered, message), actorEmail), id: initialEntryId }],
  }
  return addDocument(db, [leadsCollection], lead, registered.id)
}

function firstMeeting({ date, time, topic, notes }: FirstContact, user: string, createdBy: string): LeadMeeting {
  return {
    id: newId(),
    date,
    time: time || defaultStartTime,
    topic: topic || 'Telefon',
    notes: notes || 'Pierwszy kontakt',
    user,
    createdBy,
    completed: false,
    reminderMinutes: meetingReminderMinutes,
    createdAt: nowIso(),
  }
}

function entryText({ boss, firstContact }: ClientToRegister, note: string): string {
  return [
    `👤 KLIENT ZAREJESTROWANY W SEKRETARIACIE dla ${boss.bossName || boss.bossEmail}`,
    note && `Notatka: ${note}`,
    firstContact?.date && `Pierwszy kontakt: ${firstContact.date} ${firstContact.time ?? ''}`.trim(),
  ]
    .filter(Boolean)
    .join('\n')
}
