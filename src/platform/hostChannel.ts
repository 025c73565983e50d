// The message channel of a host app that shows the client in its web view. Every message is one JSON object.
import { shortestPhone } from '@/core/contact/phoneNumbers'
import type { Lead } from '@/core/records/lead'

declare global {
  /** Put into the page by the host app, sometimes only after the client has started. */
  var hostAppChannel: { postMessage?: (message: string) => void } | undefined
}

export interface HostContact {
  name: string
  phone: string
  email: string
}

export type MessageToHost =
  | { type: 'AUTH_SUCCESS'; uid: string; email: string }
  | { type: 'NOTIFICATION'; title: string; body: string }
  | { type: 'SYNC_CONTACTS'; contacts: HostContact[]; silent: boolean }
  /** `number` is a whole `tel:` or `sms:` address. */
  | { type: 'CALL'; number: string }
  | { type: 'SEND_SMS'; phone: string; text: string }

export type MessageFromHost =
  | { type: 'TOKEN_SUCCESS'; pushToken: string }
  /** `payload` is the data of the tapped notification, with a `type` of its own. */
  | { type: 'PUSH_CLICKED'; payload: Record<string, unknown> }

export function hasHostApp(): boolean {
  return Boolean(globalThis.hostAppChannel?.postMessage)
}

/** False without a host app: the caller then uses the browser's own means. */
export function postToHost(message: MessageToHost): boolean {
  globalThis.hostAppChannel?.postMessage?.(JSON.stringify(message))
  return hasHostApp()
}

/** Null for anything else, and for whatever a foreign page sent: it could take over the user's push messages. */
export function parseHostMessage({ origin, data }: Pick<MessageEvent, 'origin' | 'data'>): MessageFromHost | null {
  if (origin && origin !== location.origin) return null
  const message = readObject(data)
  switch (message?.type) {
    case 'TOKEN_SUCCESS': {
      const { pushToken } = message
      return pushToken && typeof pushToken === 'string' ? { type: 'TOKEN_SUCCESS', pushToken } : null
    }
    case 'PUSH_CLICKED':
    case 'NOTIFICATION_CLICKED':
      return { type: 'PUSH_CLICKED', payload: readObject(message.payload) ?? readObject(message.data) ?? message }
    default:
      return null
  }
}

function readObject(data: unknown): Record<string, unknown> | null {
  try {
    const value = typeof data === 'string' ? JSON.parse(data) : data
    return typeof value === 'object' ? value : null
  } catch {
    return null
  }
}

/** Hosts deliver to the window or to the document. Gives the function that stops listening. */
export function listenToHost(onMessage: (message: MessageFromHost) => void): () => void {
  function receive(event: Event) {
    // An event that bubbles from the document would be heard twice.
    if (event.eventPhase !== Event.AT_TARGET) return
    const message = parseHostMessage(event as MessageEvent)
    if (message) onMessage(message)
  }
  const targets = [window, document]
  targets.forEach((target) => target.addEventListener('message', receive))
  return () => targets.forEach((target) => target.removeEventListener('message', receive))
}

export function hostContacts(leads: readonly Pick<Lead, 'name' | 'phone' | 'email' | 'deleted'>[]): HostContact[] {
  return leads.flatMap(({ name, phone, email, deleted }) =>
    !deleted && phone && phone.length >= shortestPhone ? { name: `(crm) ${name}`, phone, email: email ?? '' } : [],
  )
}
