// Notes that the AI is still reading. The device knows them until it is done, so that a page that ends loses no appointment.
import { newId } from '@/core/database/ids'
import type { SavedNote } from '@/core/leads/savedNote'
import { nowIso } from '@/core/time/today'
import { afterOtherPages, locks } from '@/platform/afterOtherPages'
import { readStoredJson, removeStored, storedKeys, writeStored } from '@/platform/deviceStore'

const ownPrefix = (uid: string) => `kelvo_unread_note_${uid} `

/** What lets the next page have a note that this one is reading. */
const held = new Map<string, () => void>()

/** False when another page is reading it. */
function hold(key: string): Promise<boolean> {
  return new Promise((resolve, reject) => {
    if (held.has(key)) return resolve(false)
    if (!locks) return resolve(true)
    const keep = (lock: Lock | null) => {
      resolve(lock !== null)
      return lock && new Promise<void>((release) => held.set(key, release))
    }
    locks.request(key, { ifAvailable: true }, keep).catch(reject)
  })
}

/** Gives it the name by which `noteRead` forgets it. One that has a name is known already. */
export function keepUnread(uid: string, note: SavedNote): SavedNote {
  if (note.id) return note
  const kept = { ...note, id: note.entry?.id ?? newId(), savedAt: nowIso() }
  const key = ownPrefix(uid) + kept.id
  writeStored(key, JSON.stringify(kept))
  void hold(key).catch(console.warn)
  return kept
}

export function noteRead(uid: string, { id }: SavedNote): void {
  const key = ownPrefix(uid) + id
  removeStored(key)
  held.get(key)?.()
  held.delete(key)
}

/** Those whose page has ended, the oldest first: a later one may correct it. Whoever takes them reads them. */
export async function takeLeftUnread(uid: string): Promise<SavedNote[]> {
  const take = async (key: string) => ((await hold(key)) ? [readStoredJson(key, {} as SavedNote)] : [])
  const taken = await Promise.all(storedKeys(ownPrefix(uid)).map(take))
  const left = taken.flat().filter(({ text }) => text)
  return left.toSorted((a, b) => (a.savedAt ?? '').localeCompare(b.savedAt ?? ''))
}

export function forgetUnread(uid: string): void {
  for (const key of storedKeys(ownPrefix(uid))) removeStored(key)
}

const lastTurns = new Map<string, Promise<void>>()

const otherPagesMs = 60_000

/** A correction that comes seconds later, perhaps on another page, must find the appointment that the note before it has made. */
export function afterOthersOf(leadId: string, read: () => Promise<void>): Promise<void> {
  const readInTurn = () => afterOtherPages(`kelvo reading ${leadId}`, otherPagesMs, read)
  const turn = (lastTurns.get(leadId) ?? Promise.resolve()).then(readInTurn, readInTurn)
  lastTurns.set(leadId, turn)
  return turn
}
