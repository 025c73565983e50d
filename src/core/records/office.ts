// What an office keeps about its daily work.
import type { LanguageCode } from '../texts/languages'
import type { OfficeTaskPriority } from './secretariat'

/** A document sent to a client to be signed. */
export interface OfficeDocument {
  orgId: string
  ownerUid: string
  ownerEmail: string
  ownerName: string
  title: string
  leadId: string | null
  leadName: string
  fileName: string
  fileUrl: string
  status: 'draft' | 'sent' | 'signed' | 'rejected'
  chaseAfterDays: number
  sentAt: string | null
  closedAt: string | null
  closedBy: string | null
  closeNote: string
  createdAt: string
  createdBy: string
  createdByName: string
}

/** A ready answer for the phone. */
export interface KnowledgeEntry {
  orgId: string
  question: string
  answer: string
  context: string
  category: string
  tags: string[]
  /** How often the answer was copied. */
  uses: number
  createdAt: string
  updatedAt: string
  createdBy: string
  createdByName: string
}

/** A task that the server orders again and again, or that waits to be ordered by hand. */
export interface RecurringTaskTemplate {
  orgId: string
  bossUid: string
  bossEmail: string
  bossName: string
  assistantUid: string | null
  assistantEmail: string | null
  assistantName: string
  title: string
  details: string
  priority: OfficeTaskPriority
  active: boolean
  pattern: 'daily' | 'weekly' | 'monthly'
  /** 0 is Sunday. */
  weekday: number
  dayOfMonth: number
  leadDays: number
  lastRunDate: string | null
  createdAt: string
  createdBy: string
}

/** Somebody who reached the office: a call, an e-mail, a visit, a form. */
export interface InboundContact {
  orgId: string
  bossUid: string | null
  bossEmail: string | null
  bossName: string
  fromName: string
  fromPhone: string
  fromEmail: string
  channel: string
  topic: string
  leadId: string | null
  leadName: string
  outcome: 'open' | 'handled' | 'scheduled' | 'passed'
  outcomeNote: string
  requestId: string | null
  handledBy: string | null
  handledAt: string | null
  meetingId?: string | null
  createdAt: string
  createdBy: string
  createdByName: string
}

export interface Absence {
  orgId: string
  userUid: string
  userEmail: string
  userName: string
  /** First and last day, both included. */
  from: string
  to: string
  kind: string
  note: string
  substituteUid: string | null
  substituteEmail: string | null
  substituteName: string
  createdAt: string
  createdBy: string
  /** A copy of what the manager entered on the person's card; the server keeps it. */
  fromCard?: boolean
}

export type PollAnswer = 'yes' | 'maybe' | 'no'

export interface PollParticipant {
  /** Opens his voting page. */
  token: string
  name: string
  email: string
  votes: Record<string, PollAnswer>
  respondedAt: string | null
}

/** Proposed times of a meeting, on which people outside the office vote too. */
export interface MeetingPoll {
  orgId: string
  ownerUid: string
  ownerEmail: string
  ownerName: string
  title: string
  place: string
  durationMin: number
  note: string
  options: { id: string; date: string; time: string }[]
  participants: PollParticipant[]
  leadId: string | null
  leadName: string
  /** In which the invited read it. Older polls have none and are Polish. */
  language?: LanguageCode
  status: 'open' | 'confirmed' | 'cancelled'
  chosenOptionId: string | null
  confirmedAt: string | null
  confirmedBy?: string
  cancelledAt?: string
  cancelledBy?: string
  createdAt: string
  createdBy: string
  createdByName: string
  invitesSentAt: string | null
}

export type OfficeGoalMetric = 'calls' | 'answered' | 'meetings' | 'tasks' | 'signed'

export interface OfficeGoal {
  orgId: string
  personEmail: string
  personName: string
  personUid: string | null
  metric: OfficeGoalMetric
  target: number
  period: 'week' | 'month' | 'custom'
  from: string
  to: string
  note: string
  createdAt: string
  createdBy: string
  createdByName: string
  closedAt: null
}
