// What the forms hold at start, after saving and in the guide.
import { meetingTypes } from '@/core/leads/leadVocabulary'
import type { GlobalEvent, Recurrence } from '@/core/records/calendar'
import type { ClientType } from '@/core/records/lead'
import type { Term } from '@/core/time/term'

export interface NewLeadForm {
  name: string
  email: string
  phone: string
  address: string
  policyType: string
  amount: string
  message: string
  status: string
  agentEmail: string
  source: string
  clientType: ClientType
  companyName: string
  contactPerson: string
  clientIdentity: string
  birthdate: string
  needs: string
  nip: string
  managerName?: string
  managerPhone?: string
  managerEmail?: string
}

export const emptyNewLead: Readonly<NewLeadForm> = {
  name: '',
  email: '',
  phone: '',
  address: '',
  policyType: 'Ubezpieczenie na życie',
  amount: '',
  message: '',
  status: 'Nowy',
  agentEmail: '',
  source: 'Ręcznie',
  clientType: 'Osoba',
  companyName: '',
  contactPerson: '',
  clientIdentity: '',
  birthdate: '',
  needs: '',
  nip: '',
}

type Extras = Pick<GlobalEvent, 'reminderMinutes' | 'reminderMinutes2' | 'reminderNote2' | 'color'>

export function isFilledIn(form: NewLeadForm): boolean {
  const fields = Object.keys(form) as (keyof NewLeadForm)[]
  return fields.some((field) => (form[field] ?? '').trim() !== (emptyNewLead[field] ?? ''))
}

export interface QuickCalendarForm
  extends Extras, Pick<GlobalEvent, 'topic' | 'participants' | 'rodzaj' | 'hideFromSecretariat' | 'leadIds'> {
  /** A general entry or a lead's meeting. */
  type: 'global' | 'client'
  date: string
  time: string
  endTime: string
  endDate: string
  content: string
  /** The item being edited as it was shown, which may be stale or masked for a manager. */
  shown?: Partial<GlobalEvent>
  /** The general entry being edited. */
  eventId: string | null
  leadId: string | null
  leadName?: string
  /** The lead's meeting being edited. */
  meetingId: string | null
  user: string
  recurrence: Recurrence
}

export const emptyQuickCalendar: Readonly<QuickCalendarForm> = {
  type: 'global',
  date: '',
  time: '10:00',
  endTime: '',
  endDate: '',
  content: '',
  eventId: null,
  leadId: null,
  meetingId: null,
  user: '',
  recurrence: 'none',
}

export interface MeetingForm extends Extras {
  date: string
  time: string
  endTime?: string
  topic: string
  notes: string
}

export const emptyMeeting: Readonly<MeetingForm> = {
  date: '',
  time: '',
  topic: meetingTypes[0],
  notes: '',
  reminderMinutes: 0,
}

/** The meeting or general entry whose result is asked for. */
export interface OutcomeRequest {
  isOpen: boolean
  leadId: string | null
  /** The id of the lead's meeting, or of the general entry. */
  meetingId: string | null
  isGlobal: boolean
  action: 'success' | 'delete' | null
  /** When the meeting stood as the window opened. */
  term?: Pick<Term, 'date' | 'time'>
}

export const closedOutcome: Readonly<OutcomeRequest> = {
  isOpen: false,
  leadId: null,
  meetingId: null,
  isGlobal: false,
  action: null,
}
