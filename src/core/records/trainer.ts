// What the trainer of sales talks keeps: the talks that an agent saved, and the hint that his prompter shows.

export type TrainerMode = 'record' | 'live' | 'meeting'

/** The client to whom a talk belongs. */
export interface TrainerLeadContext {
  id: string
  name: string
  phone: string
}

export interface SavedHint {
  text: string
  /** The local time at which it came, such as "14:05:09". */
  time: string
}

export interface SesjaTrenera {
  name: string
  mode: TrainerMode
  /** The insurer whose terms were at hand. */
  company: string | null
  transcript: string
  /** Only of a live talk. */
  tips: SavedHint[]
  /** Markdown, with the agent's own training. Empty for a live talk. */
  summary: string
  createdAt: string
  /** So that a forgotten client takes his talks along. */
  leadId?: string | null
}

/** One document a person, always written whole: a program beside the browser shows it. */
export interface PrompterHintDoc {
  cleared: boolean
  updatedAt: number
  text?: string
  time?: string
  leadName?: string
  leadPhone?: string
  leadId?: string | null
}
