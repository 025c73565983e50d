// Where e-mail, SMS and pushes go while no service is configured. The operator reads it: `npm run outbox`.
import { minutaMs, msPerDay } from '@/core/time/days'
import { limitTo, orderBy, where } from '@/core/database/documents'
import type { Documents } from '../database/contract'
import type { Email, Push, Sms } from './contract'

export const outboxCollection = 'outbox'

export interface OutboxMessage {
  at: number
  channel: 'email' | 'sms' | 'push'
  to: string
  subject?: string
  text: string
  keepUntil: number
}

export function localOutbox(documents: Documents): { email: Email; sms: Sms; push: Push } {
  function keep(message: Omit<OutboxMessage, 'at' | 'keepUntil'>, holdsSecret = false): Promise<string> {
    const at = Date.now()
    return documents.add([outboxCollection], {
      ...message,
      at,
      keepUntil: at + (holdsSecret ? 10 * minutaMs : 30 * msPerDay),
    })
  }

  return {
    email: {
      send: ({ to, subject, html, holdsSecret }) => keep({ channel: 'email', to, subject, text: html }, holdsSecret),
    },
    sms: { send: (to, text, options) => keep({ channel: 'sms', to, text }, options?.holdsSecret) },
    push: {
      async send(tokens, { type, title, body }) {
        await keep({ channel: 'push', to: `${type} × ${tokens.length}`, subject: title, text: body })
        return []
      },
    },
  }
}

/** Newest first. */
export async function readOutbox(documents: Documents, since = 0): Promise<OutboxMessage[]> {
  const newest = [where('at', '>=', since), orderBy('at', 'desc'), limitTo(200)]
  const messages = await documents.list<OutboxMessage>([outboxCollection], newest)
  return messages.filter((message) => message.keepUntil > Date.now())
}
