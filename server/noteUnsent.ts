// A message to a client has not gone out, or nobody knows whether it has: its sender is told, and the client's history says so.
import { where } from '@/core/database/documents'
import { makeHistoryEntry, toHistoryArray } from '@/core/leads/leadHistory'
import { dataPath, leadPath, usersCollection } from '@/core/database/paths'
import type { HistoryEntry, LeadFields } from '@/core/records/lead'
import type { UserProfile } from '@/core/records/user'
import type { Documents } from './database/contract'
import { sayTo } from './say'
import { tellPerson } from './tellPerson'

interface Unsent {
  /** Such as `E-mail „Oferta"`. */
  message: string
  to: string
  leadId?: string | null
  senderEmail: string
  /** The entry that said it was sent, if there is one: it gives way. Its id is no proof, since its authors chose it. */
  entry?: { id: string; authors: (string | undefined)[]; saysItWaits?: boolean }
  /** The server cannot send such messages at all. */
  hadNoService?: boolean
  /** An earlier state was restored, in which it still waited: it may have gone out, so nobody is asked to repeat it. */
  wasRestored?: boolean
  /** The line broke, or our server died, while it was handed over. */
  mayHaveLeft?: boolean
  /** The account in whose name it was to go. */
  wasSwitchedOff?: boolean
  /** The sender has been told why such messages wait. */
  isKnown?: boolean
}

const mayHaveLeftMark = 'WYSYŁANIE PRZERWANE, MOGŁO JUŻ WYJŚĆ'

/** For the client's history; whoever has sent it is told at once. */
export function unsureEntry(message: string, senderEmail: string): HistoryEntry {
  return { ...makeHistoryEntry('system', `${mayHaveLeftMark}: ${message}`, senderEmail), what: ['auto'] }
}

export async function noteUnsent(documents: Documents, unsent: Unsent): Promise<void> {
  const { message, to, leadId, senderEmail, entry: told, wasRestored, mayHaveLeft, isKnown } = unsent
  const [sender] = await documents.list<UserProfile>(dataPath(usersCollection), [where('email', '==', senderEmail)])
  await documents.transaction(async (tx) => {
    const lead = leadId ? await tx.find<LeadFields>(leadPath(leadId)) : null
    if (lead) {
      const others = toHistoryArray(lead.history).filter(
        ({ id, user }) => (wasRestored && !told?.saysItWaits) || id !== told?.id || !told.authors.includes(user),
      )
      const broken = mayHaveLeft ? mayHaveLeftMark : 'NIE WYSŁANO'
      const outcome = wasRestored ? 'PRZYWRÓCONO WCZEŚNIEJSZY STAN, MOGŁO JUŻ WYJŚĆ' : broken
      const entry = makeHistoryEntry('system', `${outcome}: ${message}`, senderEmail)
      tx.update(leadPath(lead.id), { history: [...others, { ...entry, what: ['auto'] }] })
    }
    if (isKnown) return
    const text = sayTo(sender)(textKeyOf(unsent), { to, message })
    tellPerson(tx, senderEmail, text, lead?.id)
  })
}

function textKeyOf({ hadNoService, wasRestored, mayHaveLeft, wasSwitchedOff }: Unsent): string {
  if (wasRestored) return 'server.messageBeforeRestore'
  if (mayHaveLeft) return 'server.messageBrokenOff'
  if (wasSwitchedOff) return 'server.messageOfSwitchedOff'
  return hadNoService ? 'server.messageWithoutService' : 'server.messageNotSent'
}
