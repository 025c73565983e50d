// Half-typed messages, each in its conversation, as the device keeps them for the next page.
import type { Stored } from '@/core/database/documents'
import type { ChatMessage } from '@/core/records/messages'
import { hearForms, keepForm, keptForm, keptForms } from '@/platform/keptForms'

export interface KeptMessage {
  text: string
  /** The message that it answers. */
  replyTo: Stored<ChatMessage> | null
}

const prefix = 'message:'

function keptMessage(uid: string, conversation: string): KeptMessage {
  return { text: '', replyTo: null, ...keptForm<KeptMessage>(uid, `${prefix}${conversation}`) }
}

export function keepMessage(uid: string, conversation: string, { text, replyTo }: KeptMessage): void {
  keepForm(uid, `${prefix}${conversation}`, text.trim() ? { text, replyTo } : null)
}

/** It is on its way, or was left on purpose. */
export function forgetMessage(uid: string, conversation: string): void {
  keepForm(uid, `${prefix}${conversation}`, null)
}

/** By conversation. */
export function keptMessages(uid: string): [conversation: string, message: KeptMessage][] {
  const forms = keptForms(uid).filter((form) => form.startsWith(prefix))
  return forms.map((form) => form.slice(prefix.length)).map((to) => [to, keptMessage(uid, to)])
}

/** Tells what another page of this person has made of one, until the returned function is called. */
export function hearMessages(uid: string, hear: (conversation: string, message: KeptMessage) => void): () => void {
  return hearForms(uid, (form) => {
    const to = form.startsWith(prefix) && form.slice(prefix.length)
    if (to) hear(to, keptMessage(uid, to))
  })
}
