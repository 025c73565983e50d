// An assistant writes to a client in her adviser's name.
import {
  type MailToQueue,
  newMailQueueItem,
  type NewMailQueueItem,
  plainMailTemplate,
} from '@/core/email/mailQueueItem'
import { escapeHtml } from '@/core/texts/escapeHtml'
import { makeHistoryEntry, projectSuffix } from '@/core/leads/leadHistory'
import { mailQueueCollection } from '@/core/database/paths'
import type { LanguageCode } from '@/core/texts/languages'
import { translate } from '@/core/texts/text'
import { UserError } from '@/core/texts/userError'
import { noteWhereOpen } from '@/leads/leadData'
import { type Database, newDocumentId, runTransaction } from '@/platform/database'
import { writtenFor } from '@/platform/language'

interface Sender {
  bossUid: string
  bossEmail: string
  bossName?: string | null
  /** Who wrote it. */
  actorEmail: string
}

export interface MailOnBehalf extends Sender, Partial<Pick<MailToQueue, 'approvedBy' | 'requestId' | 'projectName'>> {
  to: string
  leadId?: string | null
  leadName?: string
  projectId?: string | null
  subject: string
  message: string
}

/** What somebody typed, as a paragraph of a mail. */
export function typedHtml(text: string): string {
  return escapeHtml(text).replaceAll('\n', '<br/>')
}

function subjectOf({ subject, bossName, bossEmail }: Pick<MailOnBehalf, 'subject' | 'bossName' | 'bossEmail'>): string {
  return subject.trim() || translate('sek.QuickEmailModal.wiadomoscOd', { kto: bossName || bossEmail })
}

export function mailOnBehalf(mail: MailOnBehalf): NewMailQueueItem {
  const message = mail.message.trim()
  if (!mail.to || !message) throw new UserError(translate('sek.secretariatService.brakAdresuEMailKlientaAlbo'))
  return newMailQueueItem({
    sender: { uid: mail.bossUid, email: mail.bossEmail, name: mail.bossName },
    to: mail.to,
    scenario: mail.approvedBy ? 'SECRETARIAT_APPROVED' : 'SECRETARIAT_QUICK',
    template: plainMailTemplate(subjectOf(mail), typedHtml(message)),
    createdBy: mail.actorEmail,
    ...(mail.approvedBy && { approvedBy: mail.approvedBy, requestId: mail.requestId }),
    recipientName: mail.leadName ?? '',
    leadId: mail.leadId ?? null,
    ...(mail.projectId && { projectId: mail.projectId, projectName: mail.projectName ?? '' }),
  })
}

export interface MailedClient {
  leadId: string | null
  leadName: string
  leadEmail?: string
  projectId?: string | null
  projectName?: string
}

interface QuickMail extends Sender {
  item: MailedClient
  subject: string
  message: string
  /** Of the adviser. */
  language: LanguageCode
}

/**
 * The mail and its line in the client's history go together, so a second try never sends a second mail. They share an
 * id: should the mail not go out, the mailer puts the line right.
 */
export async function sendQuickEmail(
  db: Database,
  { item, subject: typed, message, language, ...sender }: QuickMail,
): Promise<void> {
  const subject = await writtenFor({ language }, () => subjectOf({ ...sender, subject: typed }))
  const mail = mailOnBehalf({ ...item, ...sender, to: item.leadEmail ?? '', subject, message })
  const name = sender.bossName || sender.bossEmail
  const text = `📧 WYSŁANO E-MAIL (w imieniu ${name})${projectSuffix(item)}: „${subject}"`
  await runTransaction(db, async (tx) => {
    const id = newDocumentId()
    tx.create([mailQueueCollection, id], mail)
    const entry = makeHistoryEntry('system', text, sender.actorEmail)
    await noteWhereOpen(tx, item.leadId, { ...entry, id, what: ['mail'] })
  })
}
