// What was typed or said on a client's card and is not in his history yet. It stays on the device, for its author alone.
import { leadPath } from '@/core/database/paths'
import type { SavedNote } from '@/core/leads/savedNote'
import { errorCode } from '@/core/texts/userError'
import { arrayUnion, db, isOffline, updateDocument } from '@/platform/database'
import { readStoredJson, removeStored, storedKeys, writeStored } from '@/platform/deviceStore'
import { forgetRecording, type KeptRecording, keptRecordings, whileKept } from '@/platform/keptRecordings'
import { writeOut } from '@/platform/recorder'
import { giveBack } from '@/ui/lostTexts'
import { standsOpen } from './leadData'
import { noteEntry, windowEntry } from './noteRules'
import { forgetUnread } from './unreadNotes'

export interface StickyChange {
  text: string
  over: string
}

export const emptyNoteDraft = {
  /** "note", or the status that the note panel is about to set. */
  activeNoteType: 'note',
  newNote: '',
  statusNote: '',
  saleAmount: '',
  notInterestedReason: '',
  /** The text came from the microphone. */
  isVoiceInput: false,
  /** When its recording was made, where that was written out only later. */
  saidAt: '',
  /** The sticky note while it is being changed, and the one that it began from. */
  sticky: null as StickyChange | null,
}

export type NoteDraft = typeof emptyNoteDraft

export type SavedDraft = Pick<NoteDraft, 'activeNoteType'> & { text: string }

/** What has been typed or chosen on a card while this of it was being stored. */
export function typedSince(draft: NoteDraft, saved: SavedDraft): NoteDraft {
  const { activeNoteType, newNote, statusNote, notInterestedReason, isVoiceInput } = draft
  const text = activeNoteType === 'note' ? newNote : statusNote
  // What is dictated on to a text takes its last blanks away.
  const stored = saved.text.trimEnd()
  const rest = text.startsWith(stored) ? text.slice(stored.length).trimStart() : text
  // A status that is stored is not set once more.
  const isOtherStatus = activeNoteType !== 'note' && activeNoteType !== saved.activeNoteType
  if (isOtherStatus) return { ...emptyNoteDraft, activeNoteType, statusNote: rest, notInterestedReason, isVoiceInput }
  return rest ? { ...emptyNoteDraft, newNote: rest, isVoiceInput } : emptyNoteDraft
}

/** He has lost the client, or the client is gone: trying again changes nothing. */
export const isRefusal = (error: unknown) => ['permission-denied', 'not-found'].includes(errorCode(error))

const draftPrefix = 'kelvo_note_draft_'

type NoteWindow = 'call' | 'note'

/** Names the author, the client and, for what belongs on no card, the window: for a draft and for a recording. */
export function noteSubject(uid: string, leadId: string, window?: NoteWindow): string {
  return [uid, leadId, window].filter(Boolean).join(' ')
}

const ownSubjects = (uid: string) => `${uid} `

async function ownRecordings(uid: string): Promise<KeptRecording[]> {
  return (await keptRecordings()).filter(({ subject }) => subject.startsWith(ownSubjects(uid)))
}

/** Each opening of a window adds a word of its own to the subject of its recordings. */
function readSubject(subject: string) {
  const [uid, leadId, window] = subject.split(' ')
  const place = noteSubject(uid, leadId, window as NoteWindow | undefined)
  return { leadId, window: window as NoteWindow | undefined, place }
}

export function keptDraft(subject: string): NoteDraft {
  return { ...emptyNoteDraft, ...readStoredJson<Partial<NoteDraft>>(draftPrefix + subject, {}) }
}

export function keepDraft(subject: string, draft: NoteDraft): void {
  const { activeNoteType, newNote, statusNote, saleAmount, sticky } = draft
  const isEmpty = activeNoteType === 'note' && !sticky && ![newNote, statusNote, saleAmount].some((text) => text.trim())
  if (isEmpty) removeStored(draftPrefix + subject)
  else writeStored(draftPrefix + subject, JSON.stringify(draft))
}

type NameOf = (leadId: string) => string

/** Gives back what was typed about clients who are no longer there for this person: no card opens with it again. */
export async function giveBackOrphans(uid: string, openSubjects: readonly string[], nameOf: NameOf): Promise<void> {
  for (const key of storedKeys(draftPrefix + ownSubjects(uid))) {
    const subject = key.slice(draftPrefix.length)
    const { leadId } = readSubject(subject)
    if (openSubjects.includes(subject) || (await standsOpen(leadId))) continue
    const { newNote, statusNote, sticky } = keptDraft(subject)
    giveBack(nameOf(leadId), [newNote, statusNote, sticky?.text].filter(Boolean).join('\n\n'))
    removeStored(key)
  }
}

/** The window in which this person was typing when the page ended. */
export function keptWindow(uid: string): { leadId: string; window: NoteWindow } | undefined {
  for (const key of storedKeys(draftPrefix + ownSubjects(uid))) {
    const { leadId, window } = readSubject(key.slice(draftPrefix.length))
    if (window) return { leadId, window }
  }
}

/**
 * Brings this person's recordings into their clients' histories, but for those of an open card or window that he has not
 * saved, which write them out themselves. Gives how many notes are still on this device only. With `nameOf` the text of one
 * that is refused goes back to its author, and with `read` the AI reads the others.
 */
export async function sendKeptNotes(
  { uid, email }: { uid: string; email: string },
  openSubjects: readonly string[] = [],
  nameOf?: NameOf,
  read?: (note: SavedNote) => unknown,
): Promise<number> {
  const recordings = (await ownRecordings(uid)).filter(
    ({ subject, isSaved }) => isSaved || !openSubjects.includes(readSubject(subject).place),
  )
  const drafts = storedKeys(draftPrefix + ownSubjects(uid))
  if (recordings.length === 0 || (await isOffline(db).catch(() => true))) return recordings.length + drafts.length

  async function send(recording: KeptRecording) {
    const text = recording.text ?? (await writeOut(recording.audio))
    const { leadId, window } = readSubject(recording.subject)
    const saidAt = new Date(recording.saidAt ?? Date.now())
    const entry = window ? windowEntry(window, text, email, saidAt) : noteEntry(text, undefined, false, email, saidAt)
    try {
      if (text) {
        await updateDocument(db, leadPath(leadId), { history: arrayUnion(entry) })
        void read?.({ leadId, text, entry, redact: true })
      }
    } catch (error) {
      if (!nameOf || !isRefusal(error)) throw error
      giveBack(nameOf(leadId), text)
    }
    await forgetRecording(recording)
  }

  const turns = new Map<string, Promise<unknown>>()
  /** Those about one client go in the order in which they were said: a later one may correct what stands before it. */
  function sendInTurn(recording: KeptRecording) {
    const { leadId } = readSubject(recording.subject)
    const sending = Promise.resolve(turns.get(leadId)).then(() => whileKept(recording, send))
    turns.set(
      leadId,
      sending.catch(() => {}),
    )
    return sending
  }

  const sent = await Promise.allSettled(recordings.map(sendInTurn))
  return sent.filter(({ status }) => status === 'rejected').length + drafts.length
}

export async function forgetKeptNotes(uid: string): Promise<void> {
  for (const key of storedKeys(draftPrefix + ownSubjects(uid))) removeStored(key)
  forgetUnread(uid)
  await Promise.all((await ownRecordings(uid)).map(forgetRecording))
}
