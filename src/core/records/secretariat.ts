/** What an assistant may do for an adviser. */
export interface DelegationScope {
  calendar: boolean
  notes: boolean
  clients: boolean
  finance: boolean
}

export type DelegationScopeKey = keyof DelegationScope

/** Whether the secretariat takes all of an adviser's clients or only those he passes on. */
export type DelegationIntake = 'all' | 'selected'

/** An adviser (the "boss") lets an assistant work for him. One a pair. */
export interface Delegation {
  bossUid: string
  bossEmail: string
  bossName: string
  assistantUid: string
  assistantEmail: string
  assistantName: string
  orgId: string
  scope: DelegationScope
  status: 'active' | 'revoked'
  createdAt: string
  createdBy: string
  revokedAt?: string | null
  /** Missing means "all". */
  intake?: DelegationIntake
  intakeChangedAt?: string
  intakeChangedBy?: string
  /** A substitute's access, which ends after the Warsaw day `expiresAt`. */
  temporary?: boolean | null
  expiresAt?: string | null
  /** While none of the consents has begun, the first day of the first one. */
  startsAt?: string | null
  replacingEmail?: string | null
  /** All that the adviser agreed to for this substitute. The fields above tell what holds today. */
  consents?: SubstituteConsent[] | null
}

/** Access for the time of one colleague's absence. */
export interface SubstituteConsent {
  /** The first day, `YYYY-MM-DD`. Those of earlier versions hold at once. */
  startsAt?: string | null
  /** The last day, `YYYY-MM-DD`. */
  expiresAt: string
  replacingEmail: string
  scope: DelegationScope
  intake: DelegationIntake
}

/** The adviser for whom an assistant is working just now. */
export type ActingAs = Pick<Delegation, 'bossUid' | 'bossEmail' | 'bossName' | 'scope'>

/** The delegation under the adviser's e-mail. It gives no rights. */
export interface DelegationMirror extends Pick<
  Delegation,
  'bossUid' | 'bossEmail' | 'assistantUid' | 'assistantEmail' | 'orgId' | 'scope' | 'status' | 'revokedAt'
> {
  updatedAt: string
}

/** One message in the thread of a request or a task. */
export interface ThreadMessage {
  id: string
  at: string
  /** Lower case. */
  byEmail: string
  byName: string
  text: string
}

/** What requests and tasks share: the talk about them, with a mark for each side. */
interface Thread {
  messages: ThreadMessage[]
  unreadForBoss: boolean
  unreadForAssistant: boolean
}

export type RequestKind = 'decision' | 'reschedule' | 'email_approval' | 'info' | 'substitution'
export type RequestUrgency = 'urgent' | 'normal' | 'fyi'
export type RequestDecision = 'approved' | 'rejected' | 'acknowledged'

export interface OfficeAttachment {
  name: string
  url: string
  type: string
  size: number
}

/** An assistant asks her adviser. `notifiedAt`, `escalatedAt` and `notifyFailed` are the server's. */
export interface SecretariatRequest extends Thread {
  orgId: string
  bossUid: string
  bossEmail: string
  bossName: string
  assistantUid: string
  assistantEmail: string
  assistantName: string
  leadId: string | null
  leadName: string
  leadEmail: string
  projectId?: string
  projectName?: string
  question: string
  kind: RequestKind
  urgency: RequestUrgency
  /** The new time of a meeting. */
  proposal: { date: string; time: string } | null
  /** The time that the meeting had when she asked. Older requests lack it. */
  replaces?: { date: string; time: string }
  /** The e-mail to approve. */
  draft: { subject: string; message: string } | null
  /** `from` and `until` are the first and the last day. */
  substitute: {
    uid: string
    email: string
    name: string
    scope: DelegationScope
    from?: string | null
    until: string
  } | null
  attachment: OfficeAttachment | null
  meetingId: string | null
  status: 'open' | RequestDecision | 'withdrawn'
  createdAt: string
  seenAt: string | null
  notifiedAt: string | null
  escalatedAt: string | null
  notifyFailed?: 'quiet_hours' | 'sent_by_email' | 'no_token' | 'adviser_left'
  decision: RequestDecision | null
  decidedAt: string | null
  decidedBy: string | null
  /** The adviser's answer, or why the assistant took it back. */
  answer: string
  nudgedAt?: string | null
  readByAssistant?: boolean
}

export type OfficeTaskPriority = 'urgent' | 'normal' | 'low'

/** An adviser's order to his secretariat. `notifiedAt` is the server's. */
export interface OfficeTask extends Thread {
  orgId: string
  bossUid: string
  bossEmail: string
  bossName: string
  /** Null: whichever of his assistants takes it first. */
  assistantUid: string | null
  assistantEmail: string | null
  assistantName: string
  title: string
  details: string
  dueDate: string | null
  dueTime: string | null
  priority: OfficeTaskPriority
  leadId: string | null
  leadName: string
  status: 'open' | 'done' | 'rejected' | 'cancelled'
  createdAt: string
  createdBy: string
  seenAt: string | null
  notifiedAt: string | null
  doneAt: string | null
  doneBy: string | null
  doneNote: string
  claimedBy: string | null
  claimedByName: string
  claimedAt: string | null
  readByBoss: boolean
}
