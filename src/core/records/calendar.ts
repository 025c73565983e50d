/** What a lead's meeting and a general calendar entry share. */
export interface Appointment {
  /** `YYYY-MM-DD` */
  date?: string
  /** `HH:MM`, may be empty. */
  time?: string
  endTime?: string
  /** A stored Polish kind, shown through `meetingTypeLabel`. */
  topic?: string
  notes?: string
  /** Minutes before the start; 0 means at the start. */
  reminderMinutes?: number
  /** The additional reminder; 0 means none. */
  reminderMinutes2?: number
  reminderNote2?: string
  /** Without one the calendar chooses. */
  color?: string | null
  /** In whose calendar it stands. */
  user?: string
  /** Differs from `user` when an assistant planned it. */
  createdBy?: string
  createdAt?: string
  participants?: string[]
  completed?: boolean
  outcome?: string
  resolvedAt?: string
  confirmed?: boolean
  confirmedAt?: string | null
  confirmedBy?: string | null
  projectId?: string
  projectName?: string
}

/** A calendar entry that belongs to no lead. The entries of a series are not linked. */
export interface GlobalEvent extends Appointment {
  date: string
  user: string
  /** The last day of an entry over several days, else empty. */
  endDate?: string
  title?: string
  updatedAt?: string
  orgId?: string
  isGlobalEvent?: boolean
  rodzaj?: 'ogolne' | 'sluzbowe'
  hideFromSecretariat?: boolean
  seriesId?: null
}

export type Recurrence = 'none' | 'weekly' | 'biweekly' | 'monthly'

export interface ChecklistItem {
  id?: string | number
  text?: string
  completed?: boolean
}

export interface PersonalNote {
  title: string
  /** Stays empty in a checklist. */
  content: string
  /** An id of `noteColors`. */
  color: string
  isChecklist: boolean
  items: ChecklistItem[]
  isPinned?: boolean
  user?: string
  createdAt?: string
  lastEdit?: string
}
