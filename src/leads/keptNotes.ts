// What was typed or said on a client's card and is not in his history yet. It stays on the device, for its author alone.
import { leadPath } from '@/core/paths'
import { arrayUnion, db, isOffline, updateDocument } from '@/platform/database'
import { readStoredJson, removeStored, storedKeys, writeStored } from '@/platform/deviceStore'
import {
  forgetAllRecordings,
  forgetRecording,
  type KeptRecording,
  keptRecordings,
  whileKept,
} from '@/platform/keptRecordings'
import { writeOut } from '@/platform/recorder'
import { noteEntry } from './noteRules'

export const emptyNoteDraft = {
  /** "note", or the status that the note panel is about to set. */
  activeNoteType: 'note',
  newNote: '',
  statusNote: '',
  saleAmount: '',
  notInterestedReason: '',
  /** The text came from the microphone. */
  isVoiceInput: false,
}

type NoteDraft = typeof emptyNoteDraft

const draftPrefix = 'kelvo_note_draft_'

/** Names the author and the client, for a draft and for a recording. */
export function noteSubject(uid: string, leadId: string): string {
  return `${uid} ${leadId}`
}

export function keptDraft(subject: string): NoteDraft {
  return { ...emptyNoteDraft, ...readStoredJson<Partial<NoteDraft>>(draftPrefix + subject, {}) }
}

export function keepDraft(subject: string, draft: NoteDraft): void {
  const { activeNoteType, newNote, statusNote, saleAmount } = draft
  const isEmpty = activeNoteType === 'note' && ![newNote, statusNote, saleAmount].some((text) => text.trim())
  if (isEmpty) removeStored(draftPrefix + subject)
  else writeStored(draftPrefix + subject, JSON.stringify(draft))
}

/**
 * Brings this person's recordings into their clients' histories, but for those of an open card. Gives how many notes are
 * still on this device only.
 */
export async function sendKeptNotes(
  { uid, email }: { uid: string; email: string },
  openLeadId: string | null = null,
): Promise<number> {
  const recordings = (await keptRecordings()).filter(
    ({ subject }) => subject.startsWith(noteSubject(uid, '')) && subject !== noteSubject(uid, openLeadId ?? ''),
  )
  const drafts = storedKeys(draftPrefix + noteSubject(uid, ''))
  if (recordings.length === 0 || (await isOffline(db).catch(() => true))) return recordings.length + drafts.length

  async function send(recording: KeptRecording) {
    const text = await writeOut(recording.audio)
    const leadId = recording.subject.slice(noteSubject(uid, '').length)
    if (text)
      await updateDocument(db, leadPath(leadId), { history: arrayUnion(noteEntry(text, undefined, false, email)) })
    await forgetRecording(recording)
  }

  const sent = await Promise.allSettled(recordings.map((recording) => whileKept(recording, () => send(recording))))
  return sent.filter(({ status }) => status === 'rejected').length + drafts.length
}

export async function forgetKeptNotes(): Promise<void> {
  for (const key of storedKeys(draftPrefix)) removeStored(key)
  await forgetAllRecordings()
}
