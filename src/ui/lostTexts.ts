// Words that could not be stored, and whose place is gone. They stay on the device until their author has seen them.
import { useMemo, useSyncExternalStore } from 'react'
import { newId } from '@/core/database/ids'
import { auth } from '@/platform/accounts'
import { parseStoredJson, readStored, removeStored, writeStored } from '@/platform/deviceStore'

export interface LostText {
  id: string
  /** The client whom they are about; empty when nobody knows. */
  about: string
  text: string
}

const prefix = 'kelvo_lost_texts_'
const ownKey = () => prefix + (auth.currentUser?.uid ?? '')
const parse = (stored: string | null) => parseStoredJson<LostText[]>(stored, [])

const listeners = new Set<() => void>()
const read = () => readStored(ownKey())

function store(texts: readonly LostText[]): void {
  writeStored(ownKey(), JSON.stringify(texts))
  for (const tell of listeners) tell()
}

/** Shows the person what he has written, so that he can copy it. Two tabs may hear of the same refusal. */
export function giveBack(about: string, text: string): void {
  // Signing out takes the forms away as well, and leaves nothing of the clients on the device.
  if (!auth.currentUser) return
  const known = parse(read())
  const isKnown = known.some((one) => one.about === about && one.text === text)
  if (text.trim() && !isKnown) store([...known, { id: newId(), about, text }])
}

/** Their author has seen them, or signs out. */
export function closeLostTexts(): void {
  removeStored(ownKey())
  for (const tell of listeners) tell()
}

function subscribe(listener: () => void): () => void {
  listeners.add(listener)
  addEventListener('storage', listener)
  return () => {
    listeners.delete(listener)
    removeEventListener('storage', listener)
  }
}

export function useLostTexts(): LostText[] {
  const stored = useSyncExternalStore(subscribe, read)
  return useMemo(() => parse(stored), [stored])
}
