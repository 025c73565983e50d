// A letter and its line in the client's history have one id: while the letter waits, the line says so.
import { removeField, type Stored, type Transaction, where } from '@/core/database/documents'
import { toHistoryArray } from '@/core/leads/leadHistory'
import { dataPath, leadPath, mailQueueCollection, usersCollection } from '@/core/database/paths'
import type { HistoryEntry, LeadFields } from '@/core/records/lead'
import type { MailQueueItem } from '@/core/records/messages'
import type { UserProfile } from '@/core/records/user'
import type { Documents } from '../../database/contract'
import { sayTo } from '../../say'
import { tellPerson } from '../../tellPerson'

/**
 * Its id is no proof, since its authors chose it: the entry must be by whoever wrote or approved the letter. An assistant
 * who writes in her adviser's name would reach his notes otherwise.
 */
export function entryOfLetter({ id, createdBy, approvedBy, agentEmail }: Stored<MailQueueItem>) {
  return { id, authors: [createdBy || agentEmail, approvedBy].filter(Boolean) }
}

export const letterTitle = ({ template }: MailQueueItem) => `E-mail „${template.subject}"`

/** Gives what it said before. */
async function changeEntry(tx: Transaction, item: Stored<MailQueueItem>, change: Partial<HistoryEntry>) {
  const { id, authors } = entryOfLetter(item)
  const lead = item.leadId ? await tx.find<LeadFields>(leadPath(item.leadId)) : null
  const history = toHistoryArray(lead?.history)
  const entry = history.find((one) => one.id === id && one.type === 'system' && authors.includes(one.user))
  if (!lead || !entry) return ''
  tx.update(leadPath(lead.id), { history: history.map((one) => (one === entry ? { ...one, ...change } : one)) })
  return entry.content
}

/** Its writer is told once. */
export async function noteWaiting(documents: Documents, { id, ...mail }: Stored<MailQueueItem>): Promise<void> {
  if (mail.entryBefore !== undefined) return
  const email = mail.createdBy || mail.agentEmail
  const [writer] = await documents.list<UserProfile>(dataPath(usersCollection), [where('email', '==', email)])
  await documents.transaction(async (tx) => {
    const item = await tx.find<MailQueueItem>([mailQueueCollection, id])
    if (item?.status !== 'pending' || item.entryBefore !== undefined) return
    const message = letterTitle(item)
    const entryBefore = await changeEntry(tx, item, { content: `CZEKA NA WYSŁANIE, WYJDZIE SAM: ${message}` })
    tx.update([mailQueueCollection, id], { entryBefore })
    const text = sayTo(writer)('server.messageWaits', { to: item.recipientName || item.to, message })
    tellPerson(tx, email, text, item.leadId ?? undefined)
  })
}

/** With the hour at which it went out, if it had to wait. */
export async function noteSent(tx: Transaction, item: Stored<MailQueueItem>, now: Date): Promise<void> {
  const sentAt = now.toISOString()
  tx.update([mailQueueCollection, item.id], { status: 'sent', sentAt, entryBefore: removeField() })
  if (item.entryBefore) await changeEntry(tx, item, { content: item.entryBefore, date: sentAt })
}
