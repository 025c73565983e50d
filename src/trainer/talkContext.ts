// What the model is told beside the talk itself.
import { maskSensitiveData } from '@/core/ai/aiText'
import { toHistoryArray } from '@/core/leads/leadHistory'
import { leadPath } from '@/core/database/paths'
import type { HistoryEntry, HistoryType, LeadFields } from '@/core/records/lead'
import { type Database, readDocument } from '@/platform/database'

export interface ClientNotes {
  text: string
  count: number
  /** The names that his record knows do not reach the model. */
  client?: LeadFields
}

export interface TalkContext {
  /** The insurer, or empty. */
  company: string
  /** What his terms say; empty without an insurer. */
  terms: string
  /** What was noted on the client's card. */
  notes: string
  client?: LeadFields
}

const notesTaken = 15
const noteLength = 300
const termsLength = 14_000
const notesLength = 4000

export const noNotes: ClientNotes = { text: '', count: 0 }

/** By these an entry of each type shows that somebody's words stand in it, and not the system's alone. */
const wordsIn: Partial<Record<HistoryType, RegExp>> = {
  note: /\S/,
  call: /^Rozmowa: /,
  meeting: /WNIOSKI:\s*\S/,
  status: /^Zmieniono status .*\. \S/s,
  // Why an appointment was cancelled. The trainer's own summaries once stood there, too.
  system: /^🎙️|ANULOWANO: .*\nPowód: \S/u,
}

function isNoted({ type, content, dateEdited }: HistoryEntry): boolean {
  return !!content && (!!dateEdited || !!wordsIn[type]?.test(content))
}

/** The newest notes of the client's card. */
export async function readClientNotes(db: Database, leadId: string): Promise<ClientNotes> {
  const lead = await readDocument<LeadFields>(db, leadPath(leadId))
  const lines = toHistoryArray(lead?.history)
    .filter((entry) => !entry.deleted && isNoted(entry))
    .toSorted((a, b) => (b.date ?? '').localeCompare(a.date ?? ''))
    .slice(0, notesTaken)
    .map(({ date, content }) => {
      const day = date ? new Date(date).toLocaleDateString('pl-PL') : ''
      return `- [${day}] ${maskSensitiveData(content.slice(0, noteLength))}`
    })
  return { text: lines.join('\n'), count: lines.length, client: lead ?? undefined }
}

/** A part of a prompt. Parts are parted by a blank line. */
export function quoted(title: string, text: string): string {
  return text && `${title}\n"""${text}"""`
}

export function termsBlock({ company, terms }: TalkContext, task: string): string {
  return quoted(`DANE OWU (${company}) - ${task}`, terms.slice(0, termsLength))
}

export function notesBlock({ notes }: TalkContext, task: string): string {
  return quoted(`NOTATKI Z KARTY KLIENTA (${task}):`, notes.slice(0, notesLength))
}
