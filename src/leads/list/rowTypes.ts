import type { ApkUst } from '@/core/leads/needsState'
import type { Appointment } from '@/core/records/calendar'
import type { LoadedLead } from '@/core/records/lead'
import type { AdviserOf, LeadLabel, RowPreferences } from '@/core/records/user'

/** The same for every row, and the same object until one of its values changes: only then are all rows redrawn. */
export interface RowSetting {
  email: string
  isTrash: boolean
  /** Also label, pin and add. Not an assistant without the clients scope. */
  mayEdit: boolean
  /** Also restore and delete. An assistant leaves that to the adviser. */
  mayArchive: boolean
  isActuallyAdminMode: boolean
  selectedAgentFilter: string
  /** What the rows show. Which kinds of policies, the client's adviser says. */
  rowPreferences: Omit<RowPreferences, 'soldCategories'>
  adviserOf: AdviserOf
  /** For an assistant without the finance scope. */
  hidesAmounts: boolean
  labels: readonly LeadLabel[]
  /** By e-mail; null where rows do not name their agent. */
  agentNames: Record<string, string> | null
  apkUst: ApkUst
}

/** One lead, and what was worked out for its row. */
export interface Row {
  lead: LoadedLead
  labels: LeadLabel[]
  nextMeeting: Appointment | null
  isLeadOverdue: boolean
  isAnniversary: boolean
  isOpen: boolean
  isSelected: boolean
  isAnchor: boolean
  now: Date
}

export interface RowProps {
  row: Row
  setting: RowSetting
  actions: RowActions
}

export interface LabelActions {
  handleToggleLeadLabel: (leadId: string, labelId: string) => unknown
  handleSaveLabel: (label: Omit<LeadLabel, 'id'>) => unknown
  handleDeleteLabel: (labelId: string) => unknown
}

export interface RowActions extends LabelActions {
  handleRowClick: (leadId: string) => void
  toggleLeadSelection: (leadId: string) => void
  togglePin: (lead: LoadedLead) => unknown
  confirmAnniversaryContact: (leadId: string) => void
  handleInitiateCall: (lead: LoadedLead) => unknown
  handleBulkRestore: (ids: string[]) => Promise<void>
  handleCompareDuplicate: (phone: string | undefined) => unknown
  handleMuteDuplicate: (lead: LoadedLead, duplicate: LoadedLead) => unknown
}
