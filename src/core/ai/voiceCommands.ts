// What the voice command centre, its windows and the server have to agree on.
import type { Path } from '../database/documents'
import type { LeadMatch } from '../leads/leadNames'
import type { LeadFields, LoadedLead } from '../records/lead'

/** The `source` of a dictated lead. Only such a lead can be deleted again, and only for some minutes. */
export const voiceLeadSource = 'Głosowo (Zrzut myśli)'
export const shortestUtterance = 3

/** Days are `YYYY-MM-DD`, times `HH:MM`. */
export interface VoicePayload {
  clientName?: string
  phone?: string
  date?: string
  time?: string
  newDate?: string
  newTime?: string
  message?: string
  title?: string
  content?: string
  listItems?: string[]
  status?: string
  filterStatus?: string
  premium?: string
  product?: string
  days?: string
  /** Whether `premium` is that of a month or of a year. */
  __premiumType?: LeadFields['premiumType']
  /** The lead that `clientName` was settled to. */
  __leadId?: string
}

/** The marks that begin with two underscores are the executor's own and never come from the model. */
export interface VoiceAction {
  intent?: string
  payload?: VoicePayload
  /** The question under which it waits for a yes. */
  __summary?: string
  /** The appointment that the question names: a lead's meeting or, without `leadId`, a calendar entry. */
  __target?: { id: string; leadId?: string }
  __confirmed?: boolean
  /** The command that asked: what its yes stores can be taken back together with the rest. */
  __command?: string
}

/** An appointment on a client's card, with the status that it has set. */
export interface PlannedByVoice {
  leadId: string
  meetingId: string
  status?: { before: string; after: string }
}

/** What a command has stored and can take back. `name` is for people. */
export type StoredByVoice = { name: string } & (
  | { path: Path }
  | { planned: PlannedByVoice }
  | { entry: { leadId: string; entryId: string } }
)

export interface VoiceUndo {
  command: string
  stored: StoredByVoice[]
}

export interface PendingVoiceConfirm {
  actions: VoiceAction[]
}

export interface ZapytanieWyboruKlienta {
  id: string
  /** The name as it was heard. */
  uslyszane: string
  kandydaci: LeadMatch<LoadedLead>[]
  tytul?: string
  /** The note or message concerned. */
  tresc?: string
  przyciskTak?: string
  przyciskNie?: string
  /** Null when the person chose nobody. */
  resolve: (lead: LoadedLead | null) => void
}

export interface DaySchedule {
  date: string
  isToday: boolean
  events: { title: string; time: string }[]
}
