// What the card is given, in groups. A group keeps its identity while none of its values changes.
import type { KeptFile } from '@/platform/keptFiles'
import type { ComponentType, Dispatch, SetStateAction } from 'react'
import type { CalendarItem } from '@/core/records/calendar'
import type { ConsentRecord, LeadDocument, LeadMeeting, LoadedLead } from '@/core/records/lead'
import type { Organization } from '@/core/records/organization'
import type { Adviser, Coworker, OfficeAuthor } from '@/core/records/user'
import type { SetToast } from '@/ui/toastMessage'
import type { GuideAnchors } from '../guideAnchors'

type Setter<Value> = Dispatch<SetStateAction<Value>>
type OnLead = (lead: LoadedLead) => unknown
type OnLeadId = (leadId: string) => unknown

/** Who is looking, and what he is to this lead. */
export interface CardViewer {
  user: OfficeAuthor
  /** Whose settings hold for this client. */
  adviser: Adviser
  office: Organization | null
  isAdminView: boolean
  isGhostMode: boolean
  isOwner: boolean
  /** May lend, archive and restore it: the owner and the office's managers. */
  mayManage: boolean
  /** Not an assistant who has only the calendar or the notes. */
  mayEdit: boolean
  /** The sticky note, the files and the entries of the history. Anybody may add a plain note. */
  mayWrite: boolean
  mayPlan: boolean
  /** An assistant without the finance scope. */
  hidesAmounts: boolean
  /** Not a colleague who only helps out with this client. */
  mayUndoSale: boolean
  /** Whose leads the admin view shows: an agent's e-mail, or "all". */
  selectedAgentFilter: string
  hasAssistants: boolean
  coworkers: readonly Coworker[]
  /** The leads that he sees. */
  leads: readonly LoadedLead[]
  nameOf: (email: string | undefined) => string
}

/** Choices that outlive the card. */
export interface CardMemory {
  timelineModes: Record<string, string>
  setTimelineModes: Setter<Record<string, string>>
  /** True for an analysis that is unfolded. */
  collapsedSummaries: Record<string, boolean>
  setCollapsedSummaries: Setter<Record<string, boolean>>
  lifeProfileOpenFor: string | null
  setLifeProfileOpenFor: (leadId: string | null) => void
  lifeOppsOpenFor: string | null
  setLifeOppsOpenFor: (leadId: string | null) => void
  lifeUpcomingOpenFor: string | null
  setLifeUpcomingOpenFor: (leadId: string | null) => void
  nearbyRadiusKm: number
  setNearbyRadiusKm: (km: number) => void
}

/** Each action reports its own outcome. */
export interface CardActions {
  setAiToast: SetToast
  goBack: () => void
  navigateToLead: OnLeadId
  /** For what goes at one press: `told` says what that was. */
  offerToBringBack: (told: string, undo: () => Promise<unknown>) => unknown
  /** Missing for whoever may not see the book of policies. */
  openInPortfolio?: OnLeadId

  openLeadEdit: OnLeadId
  updateLeadAgent: (leadId: string, agentEmail: string) => unknown
  handleInitiateSms: OnLead
  handleInitiateCall: OnLead
  handleSendEmail: OnLead
  openTrainer: OnLead
  changeSecretariatMode: (leadId: string, mode: SecretariatMode) => unknown
  handleRunAgentOsint: OnLead
  openWebResearch: OnLead
  analyseLead: OnLead

  handleFileUpload: (leadId: string, file: File) => unknown
  sendKeptFile: (leadId: string, kept: KeptFile) => unknown
  handleDeleteFile: (leadId: string, document: LeadDocument) => unknown
  handleOpenDocument: (leadId: string, document: LeadDocument) => unknown

  handleAddNote: OnLead
  saveStickyNote: OnLead
  openSale: OnLead
  handleDeletePolicy: OnLeadId

  planMeeting: OnLeadId
  planOpportunityCalls: OnLeadId
  /** As `planMeeting`, with the last draft of a meeting left as it is. */
  resumeMeetingDraft: OnLeadId
  openMeetingEdit: (meeting: CalendarItem) => unknown
  handleResolveOverdue: (leadId: string, meetingId: string, action: 'success' | 'delete', task: LeadMeeting) => unknown

  openHistoryEdit: (leadId: string, noteId: string, content: string) => unknown
  handleDeleteHistoryItem: (leadId: string, itemId: string) => unknown

  toggleManagerPreview: OnLead
  openSupportRequest: OnLeadId
  openFinishSupport: OnLeadId
  openMarketListing: OnLead
  openComplaint: OnLead
  openArchive: OnLeadId
  restoreLead: OnLeadId
  openPermanentDelete: OnLeadId
  openConsent: OnLead
  handleGdprExport: OnLead
  openForget: OnLead
}

export type SecretariatMode = 'shared' | 'private' | null

/** What other subsystems put on the tile of a file. It decides by itself whether it shows. */
export type DocumentSwitch = ComponentType<{ author: OfficeAuthor; leadId: string; document: LeadDocument }>

/** What every section gets. Nothing in it changes while somebody types. */
export interface CardProps {
  /** The whole record once it has come, until then the list's copy. Masked where it has to be. */
  lead: LoadedLead
  isLoading: boolean
  isGeneratingSummary: boolean
  /** The AI is reading a note about him. */
  isNoteBeingRead?: boolean
  /** Newest first. */
  consents: readonly ConsentRecord[] | undefined
  anchors: GuideAnchors
  viewer: CardViewer
  memory: CardMemory
  actions: CardActions
  DocumentSwitch?: DocumentSwitch
}

export interface NoteDraft {
  /** "note", or the id of the chosen status chip. */
  activeNoteType: string
  setActiveNoteType: (type: string) => void
  newNote: string
  setNewNote: Setter<string>
  statusNote: string
  setStatusNote: Setter<string>
  notInterestedReason: string
  setNotInterestedReason: (reason: string) => void
  setIsVoiceInput: (isSpoken: boolean) => void
  setSaidAt: Setter<string>
  clearNoteDraft: () => void
}

export interface StickyDraft {
  currentStickyNote: string
  setCurrentStickyNote: Setter<string>
  setIsVoiceInput: (isSpoken: boolean) => void
}

export type CardPlace = 'top' | 'left' | 'right' | 'bottom'

/** The default export of a file in `sections/`. */
export interface CardSection {
  place: CardPlace
  /** Lowest first. The left column begins with the profile, the right one with the note panel. */
  order: number
  when?: (card: CardProps) => boolean
  Component: ComponentType<CardProps>
}
