// Forms that are half filled in. A phone ends a page without asking, so the device keeps them, for their author alone.
import { readStoredJson, removeStored, storedKeys, writeStored } from './deviceStore'

/**
 * A new client, the result of a task, the sale to a client, an appointment with him, an item of the calendar, or a
 * message in a conversation.
 */
export type FormName = 'client' | 'outcome' | `${'sale' | 'meeting' | 'entry' | 'message'}:${string}`

const ownPrefix = (uid: string) => `kelvo_form_draft_${uid} `

/** Null once it is saved or left. */
export function keepForm(uid: string, form: FormName, values: object | null): void {
  if (values) writeStored(ownPrefix(uid) + form, JSON.stringify(values))
  else removeStored(ownPrefix(uid) + form)
}

export function keptForm<Values extends object>(uid: string, form: FormName): Partial<Values> {
  return readStoredJson<Partial<Values>>(ownPrefix(uid) + form, {})
}

export function keptForms(uid: string): FormName[] {
  return storedKeys(ownPrefix(uid)).map((key) => key.slice(ownPrefix(uid).length) as FormName)
}

/** A message waits in its conversation; the others open again with the next page. */
export const opensAgain = (form: FormName) => !form.startsWith('message:')

/** Tells of the forms that another page of this person changes, saves or leaves, until the returned function is called. */
export function hearForms(uid: string, hear: (form: FormName) => void): () => void {
  const prefix = ownPrefix(uid)
  const listen = ({ key }: StorageEvent) => key?.startsWith(prefix) && hear(key.slice(prefix.length) as FormName)
  addEventListener('storage', listen)
  return () => removeEventListener('storage', listen)
}

export function forgetForms(uid: string): void {
  for (const form of keptForms(uid)) keepForm(uid, form, null)
}
