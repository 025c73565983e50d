import type { HistoryEntry } from '../records/lead'

/** A note that is safely stored and now goes to the AI, which may only improve on it. */
export interface SavedNote {
  /** While it is being read. Appointments that it has made carry it. */
  id?: string
  savedAt?: string
  leadId: string
  /** As typed or dictated. */
  text: string
  /** The AI may rewrite it as a business note; otherwise it stays word for word. */
  redact: boolean
  /**
   * The entry that ends with the text. The AI's version takes the place of that ending, and "tomorrow" in it counts from
   * its date: a recording may be written out a day later.
   */
  entry?: HistoryEntry
  /** The agent has chosen the status himself. */
  keepsStatus?: boolean
  /** The note closes a task, whose own slot is then no clash for what follows. */
  closesTask?: boolean
  /** He has been told that it is stored, and has not asked for more: an AI that fails must not look like a failed save. */
  isUnasked?: boolean
}
