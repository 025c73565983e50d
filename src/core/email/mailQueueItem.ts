import { type FieldOperation, serverTime } from '../database/documents'
import { toLowerTrimmed } from '../contact/emails'
import type { Moment } from '../time/readTimes'
import type { EmailTemplate, MailQueueItem } from '../records/messages'
import { nowIso } from '../time/today'
import { scenarioOf } from './mailScenarios'

type Particulars =
  | 'recipientName'
  | 'createdBy'
  | 'approvedBy'
  | 'requestId'
  | 'leadId'
  | 'projectId'
  | 'projectName'
  | 'pollId'
  | 'subjectVariant'
  | 'page'
  | 'scheduledAt'

export interface MailToQueue
  extends Pick<MailQueueItem, 'to' | 'scenario' | 'template'>, Partial<Pick<MailQueueItem, Particulars>> {
  /** The user in whose name the mail goes; replies reach this address. */
  sender: { uid: string; email: string; name?: string | null }
}

export type NewMailQueueItem = Omit<MailQueueItem, 'createdAt'> & { createdAt: string | FieldOperation }

export function newMailQueueItem({ sender, ...mail }: MailToQueue, now: Moment = Date.now()): NewMailQueueItem {
  const from = toLowerTrimmed(sender.email)
  return {
    ...mail,
    to: toLowerTrimmed(mail.to),
    recipientName: mail.recipientName ?? '',
    from,
    agentId: sender.uid,
    agentName: sender.name || from,
    agentEmail: from,
    inlineTemplate: true,
    status: 'pending',
    consentDeclaredByAgent: true,
    // The daily limit of campaigns counts server times only; the office journal selects by ISO text.
    createdAt: scenarioOf(mail)?.isCampaign ? serverTime() : nowIso(now),
  }
}

/** The design of the secretariat's mails: one paragraph. `html` is inserted as it stands. */
export function plainMailTemplate(subject: string, html: string): EmailTemplate {
  return { subject, mainHeadline: '', style: 'light', blocks: [{ type: 'text', align: 'left', content: html }] }
}
