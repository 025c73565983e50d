// What every intent works with, and what it answers.
import type { ChangeFilters, ListFilters } from '@/leads/list/listFilters'
import type { Path, Stored } from '@/core/database/documents'
import type { LeadWriter } from '@/core/leads/leadPermissions'
import type { GlobalEvent } from '@/core/records/calendar'
import type { Lead, LoadedLead } from '@/core/records/lead'
import type { ActingAs } from '@/core/records/secretariat'
import type { SetToast } from '@/ui/toastMessage'
import type { ViewId } from '@/core/views'
import type {
  DaySchedule,
  PendingVoiceConfirm,
  StoredByVoice,
  VoiceAction,
  VoicePayload,
  VoiceUndo,
  ZapytanieWyboruKlienta,
} from '@/core/ai/voiceCommands'
import type { Invitable } from '@/leads/meetings/calendarConflicts'
import type { TakenTerm } from '@/leads/meetings/takenTerms'
import { addDocument, db } from '@/platform/database'

export interface ExecutorDeps extends LeadWriter {
  user: LeadWriter['user'] & { name?: string }
  actingAs: ActingAs | null
  /** In whose calendar a new entry stands. */
  ownerEmailForNewRecords: (scope: 'calendar') => string
  getDisplayName: (email: string) => string
  /** As the person may see them: masked for a manager. */
  leads: readonly LoadedLead[]
  globalEvents: readonly Stored<GlobalEvent>[]
  takenTime: readonly TakenTerm[]
  crmUsers: readonly Invitable[]
  meetingOwnerForLead: (lead: Lead) => string
  handleInitiateCall: (lead: Lead | Pick<Lead, 'phone' | 'name'>) => Promise<void>
  handleInitiateSms: (lead: Lead, text?: string) => void
  openSale: (lead: Lead) => void
  /** Tells whether the status was stored. */
  updateLeadStatus: (leadId: string, status: string) => Promise<boolean>
  rememberLifeFacts: (text: string, leadId: string) => unknown
  /** Called for every command that has stored something, also when it can't be taken back. */
  offerUndo: (undo: VoiceUndo) => void
  navigateToLead: (leadId: string) => Promise<void>
  handleViewChange: (view: ViewId) => void
  setCurrentDate: (date: Date) => void
  changeListFilters: ChangeFilters
  setAiToast: SetToast
  setIsQuickCaptureOpen: (isOpen: boolean) => void
  setPendingVoiceConfirm: (request: PendingVoiceConfirm) => void
  setScheduleModalData: (schedule: DaySchedule) => void
  setWyborKlienta: (request: ZapytanieWyboruKlienta) => void
}

/** The actions of one utterance. */
export interface Batch extends ExecutorDeps {
  utterance: string
  today: string
  /** Each action then holds a part of the utterance. */
  isOneOfMany: boolean
  /** Of a client, what the other actions keep. Null when a note keeps all, or the words are about others too. */
  heldElsewhere: string | null
  /** A lead that the batch creates joins them, so that a later action can name it. */
  leads: LoadedLead[]
  /** What an undo takes back. */
  stored: StoredByVoice[]
  settledNames: Map<string, LoadedLead>
}

export interface Outcome {
  isDone?: boolean
  /** Something was changed that an undo can't take back. */
  isFinal?: boolean
  /** For the toast that ends the batch. */
  line?: string | string[]
  /** The card to open at the end. It goes before any view. */
  leadId?: string
  view?: ViewId
  /** The day that the calendar then shows. */
  day?: string
  listFilters?: Partial<ListFilters>
  /** Nothing was done: the action runs again once the person has said yes to this. */
  question?: string
  target?: VoiceAction['__target']
}

export type Intent = (batch: Batch, payload: VoicePayload, action: VoiceAction) => Outcome | Promise<Outcome>

/** Gives the new id. `name` tells the person what an undo would take back. */
export async function addUndoable(batch: Batch, collection: Path, fields: object, name: string): Promise<string> {
  const id = await addDocument(db, collection, fields)
  batch.stored.push({ name, path: [...collection, id] })
  return id
}
