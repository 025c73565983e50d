import { ServerTime } from '@/core/database/documents'
import { newId } from '@/core/database/ids'
import { newMailQueueItem } from '@/core/email/mailQueueItem'
import { prepareTemplate } from '@/core/email/renderEmailHtml'
import { mailQueueCollection } from '@/core/database/paths'
import { noOfficeId } from '@/core/people/roles'
import type { CampaignScenario, EmailAccent, EmailTemplate } from '@/core/records/messages'
import type { SessionUser } from '@/core/records/user'
import { addAuditEntry } from '@/platform/addAuditEntry'
import { addDocument, db } from '@/platform/database'
import { optedOut, readerAt, refusedAddresses, type StudioClient } from './recipients'

export interface Campaign {
  user: SessionUser
  senderName: string
  scenario: CampaignScenario
  template: EmailTemplate
  accentColor: EmailAccent
  addresses: string[]
  /** Those of them who are clients are greeted by name, and the mail is theirs. */
  clients: readonly StudioClient[]
  /** As the field gives it; empty for at once. */
  schedule: string
  /** Of the last check of consents. */
  missingConsents: number
}

/** Of two devices that confirm one campaign at the same moment, the mailer hears one. */
const page = newId()

/** Gives what was queued and skipped. After a failure `rest` are those whom it has not reached. */
export async function queueCampaign(
  campaign: Campaign,
): Promise<{ sent: number; skipped: number; rest: string[]; error?: unknown }> {
  const { user, senderName, scenario, addresses, schedule, missingConsents } = campaign
  const template = prepareTemplate({ ...campaign.template, footerCompany: senderName }, campaign.accentColor)
  const subject = template.subject?.trim() || '(brak tematu)'
  const warning = missingConsents
    ? ` UWAGA: ${missingConsents} odbiorców nie miało zarejestrowanej zgody w systemie.`
    : ''
  await addAuditEntry(db, {
    type: missingConsents ? 'warning' : 'info',
    action: 'MAILING_ZGODA_POTWIERDZONA',
    details: `Agent potwierdził posiadanie zgody marketingowej i wysłał kampanię "${subject}" do ${addresses.length} odbiorców.${warning}`,
    orgId: user.orgId || noOfficeId,
  })

  const { clients } = campaign
  const asked = await optedOut(addresses, clients).catch(() => ({ left: [], staying: clients }))
  const left = new Set([...asked.left, ...refusedAddresses(clients)])
  const reached = new Set<string>()
  const sender = { uid: user.uid, email: user.email, name: senderName }
  let skipped = 0
  try {
    for (const to of addresses) {
      if (left.has(to)) skipped++
      else {
        const item = newMailQueueItem({
          sender,
          to,
          scenario,
          template,
          page,
          ...readerAt(to, asked.staying),
          subjectVariant: template.subjectB?.trim() && Math.random() < 0.5 ? 'B' : 'A',
          ...(schedule && { scheduledAt: new ServerTime(Date.parse(schedule)) }),
        })
        await addDocument(db, [mailQueueCollection], item)
      }
      reached.add(to)
    }
  } catch (error) {
    return { sent: reached.size - skipped, skipped, rest: addresses.filter((to) => !reached.has(to)), error }
  }
  return { sent: reached.size - skipped, skipped, rest: [] }
}
