// Forms that are half filled in. A phone ends a page without asking, so the device keeps them, for their author alone.
import type { OutcomeRequest } from './emptyForms'
import type { SaleForm } from './sale/saleForm'
import { readStoredJson, removeStored, storedKeys, writeStored } from '@/platform/deviceStore'

/** A new client, the result of a task, or the sale to a client. */
type FormName = 'client' | 'outcome' | `sale:${string}`

export interface KeptOutcome {
  request: OutcomeRequest
  text: string
}

export interface KeptSale {
  form: SaleForm
  /** How many policies he had then: with one more the sale was stored, though its page has not heard of it. */
  policies: number
}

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

export function forgetForms(uid: string): void {
  for (const form of keptForms(uid)) keepForm(uid, form, null)
}
