// A message to a client has not gone out: its sender is told, and the client's history says so.
import { makeHistoryEntry, toHistoryArray } from '@/core/leads/leadHistory'
import { leadPath } from '@/core/paths'
import type { LeadFields } from '@/core/records/lead'
import { translate } from '@/core/text'
import type { Documents } from './database/contract'
import { tellPerson } from './tellPerson'

interface Unsent {
  /** Such as `E-mail „Oferta"`. */
  message: string
  to: string
  leadId?: string | null
  senderEmail: string
  /** The entry that said it was sent, if there is one: it gives way. */
  entryId?: string
  /** The server cannot send such messages at all. */
  hadNoService?: boolean
}

export async function noteUnsent(
  documents: Documents,
  { message, to, leadId, senderEmail, entryId, hadNoService }: Unsent,
): Promise<void> {
  await documents.transaction(async (tx) => {
    const lead = leadId ? await tx.find<LeadFields>(leadPath(leadId)) : null
    if (lead) {
      const others = toHistoryArray(lead.history).filter(({ id }) => id !== entryId)
      const entry = makeHistoryEntry('system', `NIE WYSŁANO: ${message}`, senderEmail)
      tx.update(leadPath(lead.id), { history: [...others, { ...entry, what: ['auto'] }] })
    }
    const text = translate(hadNoService ? 'server.messageWithoutService' : 'server.messageNotSent', { to, message })
    tellPerson(tx, senderEmail, text, lead?.id)
  })
}
